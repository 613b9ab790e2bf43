export type AttemptResult<Value> = { ok: true; value: Value } | { ok: false; error: unknown };

/** Runs a write of the first run; the screen shows a failure itself. */
export async function attempt<Value>(operation: () => Promise<Value>): Promise<AttemptResult<Value>> {
  try {
    return { ok: true, value: await operation() };
  } catch (error) {
    return { ok: false, error };
  }
}
