/**
 * Makes the function that words the failures of one call: a sentence for each code of the backend, else the error's
 * own message, else `otherwise`. A code can mean different things in different calls, so each has its own sentences.
 */
export const errorWords =
  (sentences: Record<string, string>, otherwise: string) =>
  (error: unknown): string => {
    const { code, message } = (error ?? {}) as { code?: string; message?: string };
    return (code && sentences[code]) || message || otherwise;
  };
