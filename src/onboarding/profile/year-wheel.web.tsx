import type { CSSProperties } from 'react';
import { colors, control, iconSize, radius, space, type } from '@/ui';
import { Icon } from '@/ui/icons/icon';
import type { YearWheelProps } from './year-wheel';

/** The browser's own list. */
export function YearWheel({ label, years, value, onChange }: YearWheelProps) {
  return (
    <div style={{ position: 'relative' }}>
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
      <div style={arrow}>
        <Icon name="chevron-down" size={iconSize.sm} color={colors.textMuted} />
      </div>
    </div>
  );
}

/** The browser's own arrow would touch the edge. */
const arrow: CSSProperties = {
  position: 'absolute',
  top: 0,
  bottom: 0,
  right: space[4],
  display: 'flex',
  alignItems: 'center',
  pointerEvents: 'none',
};

const look: CSSProperties = {
  ...type.title3,
  lineHeight: `${type.title3.lineHeight}px`,
  boxSizing: 'border-box',
  appearance: 'none',
  width: '100%',
  height: control.input,
  padding: `0 ${space[4]}px`,
  border: `1px solid ${colors.border}`,
  borderRadius: radius.sm,
  color: colors.text,
  backgroundColor: colors.card,
};
