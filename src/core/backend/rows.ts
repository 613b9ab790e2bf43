/** The columns of a record, whatever the database says of what they hold. */
type Columns<Known> = { [Column in keyof Known]: unknown };

/** Takes a row as a record of which the app knows more than the database says. */
export const narrowRow = <Known>(row: Columns<Known> | null) => row as Known | null;
export const narrowRows = <Known>(rows: Columns<Known>[]) => rows as Known[];
