// Values of requests, which may hold anything.

export const isId = (value: unknown): value is string =>
  typeof value === 'string' && /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i.test(value);

/** A text without blanks around it; anything else is an empty one. */
export const textOf = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');
