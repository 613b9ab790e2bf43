/** "5 Jan", for a moment in the user's time zone. */
export const dayAndMonth = (at: string) => inWords(new Date(at), { day: 'numeric', month: 'short' });

/** "Mar 2025", for a day such as "2025-03-05". */
export const monthAndYear = (day: string) =>
  inWords(new Date(`${day}T00:00:00`), { month: 'short', year: 'numeric' });

const inWords = (date: Date, options: Intl.DateTimeFormatOptions) =>
  date.toLocaleDateString('en-AU', options);
