import type { PopupTriggers } from "./popup-window";

/** Matches the URLs that end a popup; nothing when there is none to wait for. */
export function getMatchPattern({ successTrigger, failureTrigger }: PopupTriggers): string {
  const triggers = [successTrigger, failureTrigger].filter(Boolean);
  return triggers.length > 0 ? `^(${triggers.join("|")})*$` : "(?!)";
}

/** Matches those among them that mean success. */
export function getSuccessPattern({ successTrigger }: PopupTriggers): string {
  return `^(${successTrigger ?? ""})*$`;
}
