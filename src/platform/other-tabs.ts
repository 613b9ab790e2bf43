/** Runs a step that the other tabs of a browser know of while it lasts. A phone has no other tabs. */
export const knownToTabs = <Result>(_name: string, step: () => Promise<Result>): Promise<Result> => step();

/** The names of those steps that run now, in whichever tab. */
export const stepsInTabs = async (): Promise<string[]> => [];
