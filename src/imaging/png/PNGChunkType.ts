import { IllegalArgumentError } from "@/zirca/errors";

/** The four letters of a chunk's name as one number. Files may hold others than these. */
export enum PNGChunkType {
  IHDR = 0x49484452,
  PLTE = 0x504c5445,
  IDAT = 0x49444154,
  IEND = 0x49454e44,
  tRNS = 0x74524e53,
  gAMA = 0x67414d41,
  cHRM = 0x6348524d,
  sRGB = 0x73524742,
  iCCP = 0x69434350,
  tEXt = 0x74455874,
  zTXt = 0x7a545874,
  iTXt = 0x69545874,
  bKGD = 0x624b4744,
  pHYs = 0x70485973,
  sBIT = 0x73424954,
  sPLT = 0x73504c54,
  hIST = 0x68495354,
  tIME = 0x74494d45,
  eXIf = 0x65584966,
}

export namespace PNGChunkType {
  // biome-ignore lint/suspicious/noShadowRestrictedNames: it is only reached through its namespace
  export function toString(type: PNGChunkType): string {
    return (
      PNGChunkType[type] ??
      String.fromCharCode(type >>> 24, (type >> 16) & 0xff, (type >> 8) & 0xff, type & 0xff)
    );
  }

  export function fromString(text: string): PNGChunkType {
    if (!/^[A-Za-z]{4}$/.test(text)) {
      throw new IllegalArgumentError(`Invalid chunk type: ${text}`);
    }
    return [...text].reduce<number>((type, letter) => (type << 8) | letter.charCodeAt(0), 0);
  }
}
