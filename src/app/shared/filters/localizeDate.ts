import { filter } from "../../utils/bridge/marks";
import { vrxApp } from "../../vrx/VistrelXApp";

/** The platform writes "fr-FR" where the application writes "fr_FR". */
export const languageTag = () => vrxApp.locale.replace("_", "-");

export function localizeDate(date: Date): string {
  return date.toLocaleDateString(languageTag());
}

/** `timestamp` in milliseconds since 1970. */
export function localizeTimestamp(timestamp: number): string {
  return new Date(timestamp).toLocaleString(languageTag());
}

filter(localizeDate, "localizeDate");
filter(localizeTimestamp, "localizeTimestamp");
