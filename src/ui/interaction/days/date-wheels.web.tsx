import { type ChangeEvent, type CSSProperties, type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { colors, control, radius, space, type } from '../../tokens';
import type { DateWheelsProps } from './date-wheels';
import { inRange } from './day-chips';

/** The browser's own date field, with its calendar open where the browser allows that. */
export function DateWheels({ value, onChange, onDone, minimumDate, maximumDate }: DateWheelsProps) {
  const field = useRef<HTMLInputElement>(null);
  // A day typed figure by figure passes through others; only Enter or leaving the field ends it.
  const typing = useRef(false);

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

  function choose(): void {
    const day = field.current?.value;
    if (!day || !inRange(day, minimumDate, maximumDate)) return;
    onDone();
    onChange(day);
  }

  function followKeys({ key }: KeyboardEvent): void {
    if (key === 'Escape') onDone();
    else if (key === 'Enter') choose();
    else if (key !== 'Tab') typing.current = true;
  }

  return (
    <input
      ref={field}
      type="date"
      aria-label="Date"
      defaultValue={value}
      min={minimumDate}
      max={maximumDate}
      onKeyDown={followKeys}
      onChange={(_event: ChangeEvent) => typing.current || choose()}
      onBlur={() => typing.current && choose()}
      style={look}
    />
  );
}

const look: CSSProperties = {
  ...type.body,
  boxSizing: 'border-box',
  width: '100%',
  height: control.input,
  lineHeight: `${type.body.lineHeight}px`,
  padding: `0 ${space[4]}px`,
  border: 'none',
  borderRadius: radius.md,
  color: colors.text,
  accentColor: colors.text,
  backgroundColor: colors.sunk,
};
