import { getTimestamp } from "./date";
import { IllegalArgumentError } from "./errors";
import { toHex } from "./string";

/** The start of the Gregorian calendar, from which time-based identifiers count. */
const GREGORIAN_OFFSET = Date.UTC(1582, 9, 15);
const INTERVALS_PER_MS = 10_000;
const LAST_CLOCK_SEQUENCE = 0x3fff;

let lastTime = 0;
let clockSequence = 0;

/** A time-based identifier (RFC 4122, version 1). Without `mac` its node is random. */
export function createTimeUUID(mac: ArrayLike<number> | null = null): string {
  if (mac !== null && mac.length !== 6) {
    throw new IllegalArgumentError("Mac address must contain six bytes");
  }

  const time = Math.round((getTimestamp() - GREGORIAN_OFFSET) * INTERVALS_PER_MS);
  if (time <= lastTime) clockSequence = (clockSequence + 1) & LAST_CLOCK_SEQUENCE;
  lastTime = time;

  const digits = time.toString(16).padStart(15, "0");
  return [
    digits.slice(7),
    digits.slice(3, 7),
    `1${digits.slice(0, 3)}`,
    (clockSequence | 0x8000).toString(16),
    toDigits(mac ?? createNode()),
  ].join("-");
}

/** A random identifier (RFC 4122, version 4), safe in element ids and file names. */
export function createRandomUUID(): string {
  // The platform's own function is missing on pages that are not served securely.
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = (bytes[6] & 0x0f) | 0x40;
  bytes[8] = (bytes[8] & 0x3f) | 0x80;
  return toDigits(bytes).replace(/(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
}

/** The lowest bit of the first byte marks an address that no network device has. */
function createNode(): Uint8Array {
  const node = crypto.getRandomValues(new Uint8Array(6));
  node[0] |= 1;
  return node;
}

function toDigits(bytes: ArrayLike<number>): string {
  return Array.from(bytes, (byte) => toHex(byte, 2)).join("");
}
