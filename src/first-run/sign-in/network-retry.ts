const RETRY_DELAY_MS = 400;

/** Runs a request once more, after a pause, when the first attempt did not get through. */
export async function withOneNetworkRetry<Answer extends { error?: unknown }>(
  call: () => Promise<Answer>,
  isRetryable: (error: unknown) => boolean,
  delayMs = RETRY_DELAY_MS,
): Promise<Answer> {
  try {
    const answer = await call();
    if (!answer.error || !isRetryable(answer.error)) return answer;
  } catch (error) {
    if (!isRetryable(error)) throw error;
  }
  await new Promise((resolve) => setTimeout(resolve, delayMs));
  return call();
}
