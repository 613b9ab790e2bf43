import type { Json } from './json';

/** The places where backend rows and JSON values become the app's records; they check and change nothing. */
export const narrowRow = <Row>(row: unknown) => row as Row;
export const narrowRows = <Row>(rows: unknown) => (rows ?? []) as Row[];
export const fromJson = <Value>(value: unknown) => value as Value;
export const toJson = (value: unknown) => value as Json;
