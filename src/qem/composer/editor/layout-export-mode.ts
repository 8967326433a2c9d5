const KEY = "enableLayoutExport";

/** The hidden mode for layout authors. A word in the URL's hash switches it, for good. */
export function settleLayoutExportMode(): boolean {
  const wasOn = nuvel.tryCall(() => localStorage.getItem(KEY)) === "true";
  const isOn = wasOn !== location.hash.includes(wasOn ? "disableLayoutExport" : KEY);
  // Without storage the mode lasts as long as the word stays in the URL.
  if (isOn !== wasOn) nuvel.tryCall(() => localStorage.setItem(KEY, String(isOn)));
  return isOn;
}
