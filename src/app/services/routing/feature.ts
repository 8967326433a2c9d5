import type { Type } from "@angular/core";

/** What a navigation fails with when the script of its screens can't be fetched. */
export interface LoadChunkError {
  readonly loadChunkError: true;
  readonly details: unknown;
}

/** Milliseconds. Of a server that hangs, browsers tell only minutes later; an editor's script may well take ten seconds. */
const longestWait = 20_000;

/**
 * The screens of a feature, in a script of their own that is fetched on first use. Only the start page does without the
 * whole of the older libraries; some need their late script as well.
 */
export function feature(
  load: () => Promise<Type<unknown>>,
  loadLibraries: () => Promise<void> = () => qem.loadLibraries(),
) {
  return async (): Promise<Type<unknown>> => {
    const screens = loadLibraries().then(load);
    try {
      if (await nuvel.waitAtMost(screens, longestWait)) return await screens;
      throw new Error(`The script has not come within ${longestWait} ms`);
    } catch (details) {
      throw { loadChunkError: true, details } satisfies LoadChunkError;
    }
  };
}
