/** Unicode's white space, without the byte order mark. */
export function isWhiteSpace(character: string): boolean {
  return /^[\t-\r \x85\xa0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000]$/.test(character);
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
