import type { CSSProperties } from 'react';
import { StyleSheet } from 'react-native';
import { colors, control, iconSize, MAX_FONT_SCALE, radius, space, type } from '@/ui';
import { scaledText } from '@/ui/base/scaled-text';
import { Icon } from '@/ui/icons/icon';
import type { YearWheelProps } from './year-wheel';

/** The browser's own list. */
export function YearWheel({ label, years, value, onChange }: YearWheelProps) {
  const { fontSize, lineHeight } = StyleSheet.flatten(scaledText(type.title3, MAX_FONT_SCALE));
  return (
    <div style={{ position: 'relative' }}>
      <select
        aria-label={label}
        value={value}
        onChange={(event) => onChange(Number(event.target.value))}
        style={{ ...look, fontSize, lineHeight: `${lineHeight}px` }}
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
