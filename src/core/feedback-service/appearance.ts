/** How the floating feedback launcher looks, as the service's configuration says. */
export type Appearance = {
  label: string;
  style: 'box' | 'logo';
  radius: number;
  position: 'bottom-right' | 'bottom-left' | 'hidden';
};

const LABEL_MAX = 40;
const LAUNCHER_RADII: Readonly<Record<string, number>> = { square: 0, soft: 8, round: 14, pill: 999 };

export function parseAppearance(value: unknown): Appearance {
  const fields = (typeof value === 'object' && value !== null ? value : {}) as Record<string, unknown>;
  const label = typeof fields.label === 'string' ? fields.label.trim().slice(0, LABEL_MAX).trim() : '';
  const { style, position } = fields;
  return {
    label: label || 'Feedback',
    style: style === 'logo' ? 'logo' : 'box',
    radius: radiusOf(fields.radius),
    position: position === 'bottom-left' || position === 'hidden' ? position : 'bottom-right',
  };
}

function radiusOf(value: unknown): number {
  if (typeof value === 'number' && Number.isFinite(value)) return Math.min(Math.max(value, 0), 999);
  return typeof value === 'string' && Object.hasOwn(LAUNCHER_RADII, value) ? LAUNCHER_RADII[value]! : 0;
}

export const DEFAULT_APPEARANCE = parseAppearance(null);
