import { global } from "./expose";
import { escapeXml } from "./string";

export interface MessageRecord {
  /** The text, with "$1" for an argument, "$name$" for a placeholder and "$$" for a dollar sign. */
  readonly message?: string;
  /** By name in lower case; a content may hold arguments. */
  readonly placeholders?: Readonly<Record<string, { readonly content?: string }>>;
}

/** A key of the catalogue, or a message itself. */
export type MessageKey = string | MessageRecord | null | undefined;

/** The older toolkit's catalogue, with all the application's texts. Workers don't have it. */
interface OlderCatalogue {
  readonly message?: (key: string, ...args: readonly unknown[]) => string;
}

const catalogue = new Map<string, MessageRecord>();
let currentLocale = "";

/** Adds messages; those under the same keys are replaced. */
function setMessages(messages: Readonly<Record<string, MessageRecord>>): void {
  for (const [key, message] of Object.entries(messages)) catalogue.set(key, message);
}

/** Whether this catalogue has the key; the older one is not asked. */
function hasMessage(key: string): boolean {
  return catalogue.has(key);
}

function getRawMessage(key: MessageKey): MessageRecord | null {
  return (typeof key === "string" ? catalogue.get(key) : key) ?? null;
}

function getTextMessage(key: MessageKey, ...args: readonly unknown[]): string {
  return getMessageAs((text) => text, key, args);
}

function getHtmlMessage(key: MessageKey, ...args: readonly unknown[]): string {
  return getMessageAs(toHtml, key, args);
}

function getMessageAs(
  convert: (text: string) => string,
  key: MessageKey,
  args: readonly unknown[],
): string {
  const record = getRawMessage(key);
  if (typeof record?.message === "string") return convert(substitute(record, args));
  if (typeof key !== "string") return "???emptyLocalizedMessage???";

  const older = global.nuvel as OlderCatalogue | undefined;
  return older?.message ? older.message(key, ...args) : `???${convert(key)}???`;
}

function toHtml(text: string): string {
  return escapeXml(text).replace(/\r\n|\r|\n/g, "<br />");
}

/** A marker takes the longest name; one that stands for nothing stays as written. */
function substitute(
  { message = "", placeholders }: MessageRecord,
  args: readonly unknown[],
): string {
  return message.replace(/\$([\w@]*)(\$?)/g, (marker, name: string, end: string) => {
    if (!end) return argument(marker, name, args);
    if (!name) return "$";
    const content = placeholders?.[name.toLowerCase()]?.content;
    if (typeof content !== "string") return marker;
    return content.replace(/\$(\d+)/g, (inner, number: string) => argument(inner, number, args));
  });
}

function argument(marker: string, name: string, args: readonly unknown[]): string {
  const number = /^\d+$/.test(name) ? Number(name) : 0;
  return number >= 1 && number <= args.length ? String(args[number - 1]) : marker;
}

/** The application's locale; it may be written with "_". */
function setLocale(locale: string): void {
  currentLocale = toTag(locale);
}

/** The application's locale as a language tag. */
function getLocale(): string {
  return currentLocale;
}

function toTag(locale: string): string {
  return locale.replaceAll("_", "-");
}

/**
 * Picks from texts by locale the one for the current locale, else for its language, else the one
 * for every locale (under an empty tag), else the first.
 */
function correctLocalizedMessage(
  messages: Readonly<Record<string, MessageRecord>>,
): MessageRecord | null {
  const byTag = new Map(
    Object.entries(messages).map(([locale, message]) => [toTag(locale).toLowerCase(), message]),
  );
  const tag = currentLocale.toLowerCase();
  const [language] = tag.split("-");
  const [first = null] = byTag.values();
  return byTag.get(tag) ?? byTag.get(language) ?? byTag.get("") ?? first;
}

/** The texts on screen: a few of its own, and all others through the older toolkit's catalogue. */
export const i18n = Object.assign(
  (key: MessageKey, ...args: readonly unknown[]): string => getTextMessage(key, ...args),
  {
    setMessages,
    hasMessage,
    getRawMessage,
    getTextMessage,
    getHtmlMessage,
    getMessage: getTextMessage,
    setLocale,
    getLocale,
    correctLocalizedMessage,
  },
);
