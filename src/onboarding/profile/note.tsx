/*
 * Small note below a field, marked so changes are announced politely.
 */
import { MUTED, T } from '@/first-run/story-kit';

export const Note = ({ text, color = MUTED }: { text: string; color?: string }) => (
  <T size={13} line={18} color={color} grows aria-live="polite" style={{ marginTop: 8 }}>
    {text}
  </T>
);
