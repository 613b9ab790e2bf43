import type * as phone from './app-build';

/** The names of the program's files change with what is in them. */
export const appBuild: typeof phone.appBuild = Array.from(document.scripts, ({ src }) => src).join();
