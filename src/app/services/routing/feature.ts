import type { Type } from "@angular/core";
import { loadAtLast } from "../../utils/loadAtLast";

/** What a navigation fails with when the script of its screens can't be fetched. */
export interface LoadChunkError {
  readonly loadChunkError: true;
  readonly details: unknown;
}

/** Milliseconds. Whoever has pressed something hears of a part that doesn't come. */
const longestWait = 15_000;

/** The screens of a feature, in a script of their own that is fetched on first use. */
export function feature(load: () => Promise<Type<unknown>>) {
  return async (): Promise<Type<unknown>> => {
    try {
      // Only the start page does without the whole of the older libraries.
      await loadAtLast(() => qem.loadLibraries(), longestWait);
      return await load();
    } catch (details) {
      throw { loadChunkError: true, details } satisfies LoadChunkError;
    }
  };
}
