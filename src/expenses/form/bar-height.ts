import { type } from '@/ui';

/** The height of a loading bar that stands for one line of a text. */
export const barHeight = (variant: keyof typeof type): number => Math.round(type[variant].fontSize * 0.62);
