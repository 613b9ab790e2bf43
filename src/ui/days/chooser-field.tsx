import { type CSSProperties, type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { useLayer } from '@/platform/layers';
import { MAX_FONT_SCALE } from '../base/font-scale';
import { scaledText } from '../base/scaled-text';
import { colors, control, radius, space, type } from '../base/tokens';
import { inRange } from './day-chips';

type ChooserFieldProps = {
  type: 'date' | 'time';
  label: string;
  value: string;
  /** Nothing is chosen yet: a browser tells of no change to the day that a field begins with. */
  empty?: boolean;
  min?: string;
  max?: string;
  onChange: (value: string) => void;
  onDone: () => void;
};

/** For browsers only: their own date or time field, with its chooser open where the browser allows that. */
export function ChooserField({
  type: kind,
  label,
  value,
  empty,
  min,
  max,
  onChange,
  onDone,
}: ChooserFieldProps) {
  const field = useRef<HTMLInputElement>(null);
  const shown = empty ? '' : value;
  const { fontSize, lineHeight } = StyleSheet.flatten(scaledText(type.body, MAX_FONT_SCALE));
  // What is typed figure by figure passes through other values, and so does a time on its way from hour to minute:
  // only Enter or leaving the field ends it.
  const underWay = useRef(kind === 'time');

  // A layout effect, since only that ends while the field still has the focus to give back.
  useLayoutEffect(() => {
    const input = field.current!;
    const opener = document.activeElement as HTMLElement | null;
    input.focus();
    try {
      input.showPicker();
    } catch {
      // Browsers open it only after a press; the field stands there either way.
    }
    return () => {
      if (document.activeElement === input) opener?.focus();
    };
  }, []);

  useLayer(true, onDone);

  function choose(): void {
    const chosen = field.current?.value;
    if (!chosen) return;
    // Back to the chosen day: a refused one left standing would pass for it. Of times, the caller knows what to make.
    if (kind === 'date' && !inRange(chosen, min, max)) {
      field.current!.value = shown;
      return;
    }
    onDone();
    onChange(chosen);
  }

  function followKeys(event: KeyboardEvent): void {
    if (event.key === 'Enter') {
      // The focus goes back to the button before the key has ended, which would press it.
      event.preventDefault();
      choose();
    } else if (event.key !== 'Tab') underWay.current = true;
  }

  function leave(): void {
    if (!underWay.current) return;
    if (field.current?.value === shown) onDone();
    else choose();
  }

  return (
    <input
      ref={field}
      type={kind}
      aria-label={label}
      defaultValue={shown}
      min={min}
      max={max}
      onKeyDown={followKeys}
      onChange={() => underWay.current || choose()}
      onBlur={leave}
      style={{ ...look, fontSize, lineHeight: `${lineHeight}px` }}
    />
  );
}

const look: CSSProperties = {
  ...type.body,
  boxSizing: 'border-box',
  width: '100%',
  height: control.input,
  padding: `0 ${space[4]}px`,
  border: 'none',
  borderRadius: radius.md,
  color: colors.text,
  accentColor: colors.text,
  backgroundColor: colors.sunk,
};
