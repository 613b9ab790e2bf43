/** A phone has no other tabs. */
const running = new Set<string>();

/** Runs a step that others know of while it lasts, in the other tabs of a browser too. */
export async function knownToTabs<Result>(name: string, step: () => Promise<Result>): Promise<Result> {
  running.add(name);
  try {
    return await step();
  } finally {
    running.delete(name);
  }
}

/** The names of those steps that run now, in whichever tab. */
export const stepsInTabs = async (): Promise<string[]> => [...running];
