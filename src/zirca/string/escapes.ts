import { toHex } from "./format";

const XML_ESCAPES: Readonly<Record<string, string>> = {
  "&": "&amp;",
  "<": "&lt;",
  ">": "&gt;",
  '"': "&quot;",
  "'": "&apos;",
};

export function escapeXml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => XML_ESCAPES[character]);
}

/** The text as a string of a style sheet, which it can't break out of. */
export function quoteCSS(text: string): string {
  const toEscape = (character: string) => `\\${toHex(character.charCodeAt(0))} `;
  return `'${text.replace(/['\\\n\r\f]/g, toEscape)}'`;
}

/** Escapes control characters only; a backslash in the text stays as it is. */
export function escapeBackslashes(text: string): string {
  return text.replace(/\p{Cc}/gu, (character) => JSON.stringify(character).slice(1, -1));
}

const CONTROL_LETTERS: Readonly<Record<string, string>> = {
  n: "\n",
  r: "\r",
  t: "\t",
  b: "\b",
  f: "\f",
  v: "\v",
};

/** Reads the escapes of a string literal. Octal escapes go up to `\377`, so `\400` is `\40` and a 0. */
export function unescapeBackslashes(text: string): string {
  return text.replace(
    /\\(?:([0-3][0-7]{2}|[0-7]{1,2})|u([0-9A-Fa-f]{4})|x([0-9A-Fa-f]{2})|(.))/g,
    (_, octal?: string, unit?: string, byte?: string, other?: string) => {
      if (other !== undefined) return CONTROL_LETTERS[other] ?? other;
      return String.fromCharCode(
        octal !== undefined ? parseInt(octal, 8) : parseInt((unit ?? byte)!, 16),
      );
    },
  );
}
