export type AttemptResult<Value> = { ok: true; value: Value } | { ok: false; error: unknown };

/** Runs a write of the first run; the screen shows a failure itself. */
export async function attempt<Value>(operation: () => Promise<Value>): Promise<AttemptResult<Value>> {
  try {
    return { ok: true, value: await operation() };
  } catch (error) {
    return { ok: false, error };
  }
}

/** The backend's answer, unless it is a refusal. */
export function orThrow<Answer extends { error: unknown }>(answer: Answer): Answer {
  if (answer.error) throw answer.error;
  return answer;
}
