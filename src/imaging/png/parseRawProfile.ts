import { IOError } from "@/zirca/errors";
import type { Bytes } from "../Bytes";

/**
 * The bytes of a profile that a text holds in hexadecimal digits, behind an empty line, one with the
 * profile's type and one with its size.
 */
export function parseRawProfile(text: string, type: string): Bytes {
  const [first, second = "", sizeLine, ...lines] = text.split("\n");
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
  const digits = lines.join("");
  const count = Math.floor(digits.length / 2);
  if (count !== size) {
    throw new IOError(`Profile size mismatch. Expected '${size}' but got '${count}'`);
  }
  // A pair that is no number becomes 0.
  return Uint8Array.from({ length: size }, (_, i) => Number(`0x${digits.slice(2 * i, 2 * i + 2)}`));
}
