/** Choosing a day, or a time of day. */
export { DatePicker, type DatePickerProps } from './date-picker';
export { DateWheels } from './date-wheels';
export { pickerDateLabel, untilAfter } from './day-chips';
export { PickerPill } from './picker-pill';
export { TimeWheels } from './time-wheels';
export { useToday } from './use-today';
