/**
 * Starts a call that must never hold up the user. A failure, also one that the call answers as the backend
 * client does (`error`), goes to `onError`.
 */
export function fireAndForget(call: () => unknown, onError: (error: unknown) => void): void {
  let result: unknown;
  try {
    result = call();
  } catch (error) {
    onError(error);
    return;
  }
  Promise.resolve(result).then((answer) => {
    const error = (answer as { error?: unknown } | null | undefined)?.error;
    if (error) onError(error);
  }, onError);
}
