import type { CSSProperties } from 'react';
import { colors, control, radius, space, type } from '@/ui/tokens';
import type { YearWheelProps } from './year-wheel';

/** The browser's own list. */
export function YearWheel({ label, years, value, onChange }: YearWheelProps) {
  return (
    <select
      aria-label={label}
      value={value}
      onChange={(event) => onChange(Number(event.target.value))}
      style={look}
    >
      {years.map((year) => (
        <option key={year} value={year}>
          {year}
        </option>
      ))}
    </select>
  );
}

const look: CSSProperties = {
  ...type.title3,
  lineHeight: `${type.title3.lineHeight}px`,
  boxSizing: 'border-box',
  width: '100%',
  height: control.input,
  padding: `0 ${space[4]}px`,
  border: `1px solid ${colors.border}`,
  borderRadius: radius.sm,
  color: colors.text,
  backgroundColor: colors.card,
};
