/*
 * Draws the day chooser as a browser date field: the two bounds become `min` and `max`, and the
 * remaining props pass through under their own names.
 */
import { ChooserField } from './chooser-field';
import type { DateWheelsProps } from './date-wheels';

/** The browser's own date field. */
export function DateWheels({ minimumDate, maximumDate, ...props }: DateWheelsProps) {
  return <ChooserField type="date" label="Date" min={minimumDate} max={maximumDate} {...props} />;
}
