/** What a question says when its step has failed. */
export function stepFailure(error: unknown): string {
  return (error instanceof Error && error.message) || 'That didn’t work. Try again.';
}
