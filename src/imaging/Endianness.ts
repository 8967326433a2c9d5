export enum Endianness {
  BIG = 0,
  LITTLE = 1,
}

let platformEndianness: Endianness | undefined;

/** The order in which this device keeps the bytes of its numbers. */
export function getPlatformEndianness(): Endianness {
  if (platformEndianness === undefined) {
    const [first] = new Uint8Array(Uint16Array.of(0x1234).buffer);
    platformEndianness = first === 0x12 ? Endianness.BIG : Endianness.LITTLE;
  }
  return platformEndianness;
}
