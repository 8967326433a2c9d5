import { IOError } from "@/zirca/errors";
import type { Bytes } from "../Bytes";

/**
 * The bytes of a profile that a text holds in hexadecimal digits, behind an empty line, one with the
 * profile's type and one with its size.
 */
export function parseRawProfile(text: string, type: string): Bytes {
  const [first, second = "", sizeLine, ...digits] = text.split("\n");
  if (first !== "") {
    throw new IOError(`Expected first line of profile text to be empty but got '${first}'`);
  }
  if (second !== type) {
    throw new IOError(`Expected second line of profile text to be '${type}' but got '${second}'`);
  }
  if (sizeLine === undefined) {
    throw new IOError("Expected third line of profile text to be profile size");
  }
  const size = Number.parseInt(sizeLine, 10);
  const pairs = digits.join("").match(/../gs) ?? [];
  if (pairs.length !== size) {
    throw new IOError(`Profile size mismatch. Expected '${size}' but got '${pairs.length}'`);
  }
  // A pair that is no number becomes 0.
  return Uint8Array.from(pairs, (pair) => Number(`0x${pair}`));
}
