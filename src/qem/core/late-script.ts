import { SharedLoad } from "./shared-load";

const libraries = new SharedLoad<unknown>();
const lateScript = new SharedLoad<unknown>();

const parts: (() => Promise<unknown>)[] = [];

/** Tells of something that comes with the rest of the libraries. */
export function addToLibraries(load: () => Promise<unknown>): void {
  parts.push(load);
}

/**
 * Adds to the globals `nuvel` and `qem` what the start page does without: pictures, projects, the checkout, widgets,
 * and the texts of the other screens. A load that failed may be tried again.
 */
export async function loadLibraries(): Promise<void> {
  await libraries.get(() => Promise.all(parts.map((load) => load())));
}

/** Adds the older design model, editors and picture widgets as well, which only some of the other screens need. */
export async function loadLateScript(): Promise<void> {
  await loadLibraries();
  await lateScript.get(() => import("../late/late"));
}
