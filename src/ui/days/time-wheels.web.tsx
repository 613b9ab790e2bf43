/*
 * Draws the time chooser as a browser time field, where `maximumTime` becomes the field's `max`
 * and the other props pass through unchanged.
 */
import { ChooserField } from './chooser-field';
import type { TimeWheelsProps } from './time-wheels';

/** The browser's own time field. */
export function TimeWheels({ maximumTime, ...props }: TimeWheelsProps) {
  return <ChooserField type="time" label="Time" max={maximumTime} {...props} />;
}
