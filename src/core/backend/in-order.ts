/**
 * Sends saves one after another. A save whose answer got lost is sent again: side by side an older one could win over a
 * newer one.
 */
export function createOrder() {
  let last: Promise<unknown> = Promise.resolve();
  return <Answer>(save: () => Promise<Answer>): Promise<Answer> => {
    const saved = last.catch(() => {}).then(save);
    last = saved;
    return saved;
  };
}
