/** French sets a space before these signs, inside quotation marks and in "24 pages". No line may break there. */
export function keepTogether(text: string): string {
  return text.replace(/(?<=[«×]) | (?=[»:;!?%€×])|(?<=\d) (?=\p{L})/gu, "\u00a0");
}
