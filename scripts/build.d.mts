/** Builds the app into a folder unless it holds the same build already. */
export function buildInto(folder: string, env?: NodeJS.ProcessEnv): void
