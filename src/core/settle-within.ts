/** The answer if it comes in time, else the fallback. */
export function settleWithin<Answer>(answer: Promise<Answer>, ms: number, fallback: Answer): Promise<Answer> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => resolve(fallback), ms);
    answer
      .catch(() => fallback)
      .then((value) => {
        clearTimeout(timer);
        resolve(value);
      });
  });
}
