export type MessageTable = Record<string, string>;

/** The tables by locale, filled by the message scripts. */
export const localizedMessages: Record<string, MessageTable> = {};

/** The table in use. Start-up replaces it through the global name, so read it at each call. */
export let messages: MessageTable = {};

export function setMessages(table: MessageTable): void {
  messages = table;
}

let currentLocale: string | null = null;

/** The locale is one thing and the table another: the table in use stays. */
export function setLocale(locale: string): void {
  currentLocale = locale;
}

export function getLocale(): string | null {
  return currentLocale;
}

/** A locale such as "de_CH" in the form that the platform expects; none when it is no locale. */
export function toLanguageTag(locale: string | null): string | undefined {
  try {
    return locale ? Intl.getCanonicalLocales(locale.replaceAll("_", "-"))[0] : undefined;
  } catch {
    return undefined;
  }
}

export function isMessagePresent(key: string): boolean {
  return getRawMessage(key) !== undefined;
}

/** The stored text with its placeholders. */
export function getRawMessage(key: string): string | undefined {
  return Object.hasOwn(messages, key) ? messages[key] : undefined;
}

/**
 * The text of a key with the arguments in the places "{0}", "{1}" and so on. Places without an
 * argument stay, so that a caller may fill them itself.
 */
export function message(key: string, ...args: readonly unknown[]): string {
  const text = getRawMessage(key);
  if (text === undefined) {
    return `???${key}???`;
  }
  return text.replace(/\{(\d+)\}/g, (place, index) => String(args[Number(index)] ?? place));
}
