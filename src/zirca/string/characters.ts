/** Unicode's white space, without the byte order mark. */
export function isWhiteSpace(character: string): boolean {
  return /^[\t-\r \x85\xa0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000]$/.test(character);
}

/** White space besides the plain one, and characters that only steer how a text is set. */
const invisible = /(?! )[\p{White_Space}\p{Default_Ignorable_Code_Point}]/gu;

/**
 * For drawing: a font has a box for what it lacks, also for characters that nobody sees, such as the narrow
 * space before a French exclamation mark. No text is broken at a soft hyphen, which some fonts show.
 */
export function replaceInvisible(text: string, isInFont: (character: string) => boolean): string {
  return text.replace(invisible, (character) => {
    if (character !== "\xad" && isInFont(character)) return character;
    return isWhiteSpace(character) ? " " : "";
  });
}

export function isAlpha(character: string): boolean {
  return /^[A-Za-z]$/.test(character);
}

export function isDecimal(character: string): boolean {
  return /^[0-9]$/.test(character);
}

export function isAlphaNumeric(character: string): boolean {
  return /^[0-9A-Za-z]$/.test(character);
}

export function isHexadecimal(character: string): boolean {
  return /^[0-9A-Fa-f]$/.test(character);
}

export function isOctal(character: string): boolean {
  return /^[0-7]$/.test(character);
}

export function isBinary(character: string): boolean {
  return /^[01]$/.test(character);
}
