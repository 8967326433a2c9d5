import type { Bytes } from "../Bytes";

/** The bytes of a file that stands beside a test. */
export async function readSample(url: string): Promise<Bytes> {
  const response = await fetch(url);
  return new Uint8Array(await response.arrayBuffer());
}
