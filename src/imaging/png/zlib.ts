import { Unzlib, zlibSync } from "fflate";
import { concatArrays } from "@/zirca/array";
import { IOError } from "@/zirca/errors";
import type { Bytes } from "../Bytes";

/** Few bytes can unfold to gigabytes: no profile and no text comes near this size. */
const MAX_INFLATED_SIZE = 16 * 1024 * 1024;
const SLICE_SIZE = 16 * 1024;

export function deflate(data: Uint8Array): Bytes {
  return zlibSync(data) as Bytes;
}

export function inflate(data: Uint8Array): Bytes {
  const inflated: Bytes[] = [new Uint8Array()];
  let size = 0;
  const stream = new Unzlib((chunk) => {
    size += chunk.length;
    if (size > MAX_INFLATED_SIZE) {
      throw new IOError(`Compressed data exceed ${MAX_INFLATED_SIZE} bytes`);
    }
    inflated.push(chunk as Bytes);
  });
  // In slices, so that the limit is noticed before too much is unfolded at once.
  for (let start = 0; start < data.length; start += SLICE_SIZE) {
    const end = start + SLICE_SIZE;
    stream.push(data.subarray(start, end), end >= data.length);
  }
  const result = concatArrays(...inflated);
  const checksum = new DataView(data.buffer, data.byteOffset, data.length).getUint32(
    data.length - 4,
  );
  if (checksum !== getAdler32(result)) throw new IOError("Compressed data are damaged");
  return result;
}

/** The checksum behind compressed data. */
function getAdler32(data: Uint8Array): number {
  const modulus = 65521;
  let a = 1;
  let b = 0;
  for (let i = 0; i < data.length; ) {
    // This many sums stay below 2^32 before they must be reduced.
    const end = Math.min(i + 5552, data.length);
    for (; i < end; i++) {
      a += data[i];
      b += a;
    }
    a %= modulus;
    b %= modulus;
  }
  return b * 65536 + a;
}
