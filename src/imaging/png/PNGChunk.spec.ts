import { describe, expect, it } from "vitest";
import { CRC32 } from "./CRC32";
import { PNGChunk } from "./PNGChunk";
import { PNGChunkType } from "./PNGChunkType";

const { fromString } = PNGChunkType;
const bytes = (text: string) => Uint8Array.from(text, (character) => character.charCodeAt(0));

describe("a checksum", () => {
  it("is the one of the published check text, however it is fed", () => {
    const expected = 0xcbf43926;
    const crc = new CRC32();
    expect(crc.updateString("123456789").getChecksum()).toBe(expected);
    expect(crc.reset().updateArrayBuffer(bytes("123456789").buffer).getChecksum()).toBe(expected);
    expect(crc.reset().updateBytes(bytes("x123456789y"), 1, 9).getChecksum()).toBe(expected);
  });
});

describe("a chunk's type", () => {
  it("is its name as a number", () => {
    expect(fromString("IHDR")).toBe(PNGChunkType.IHDR);
    expect(fromString("IHDR")).toBe(0x49484452);
    expect(PNGChunkType.toString(PNGChunkType.iCCP)).toBe("iCCP");
    expect(PNGChunkType.toString(fromString("abCd"))).toBe("abCd");
    for (const text of ["IHD", "IHD1", "IHDRx"]) {
      expect(() => fromString(text)).toThrow(`Invalid chunk type: ${text}`);
    }
  });

  it("tells the chunk's properties", () => {
    const header = PNGChunk.create(PNGChunkType.IHDR, bytes(""));
    expect([header.isCritical(), header.isPublic(), header.isUnsafeToCopy()]).not.toContain(false);
    const text = PNGChunk.create(PNGChunkType.tEXt, bytes(""));
    expect([text.isAncillary(), text.isPublic(), text.isSafeToCopy()]).not.toContain(false);
    expect(PNGChunk.create(fromString("prIv"), bytes("")).isPrivate()).toBe(true);
  });
});

describe("a text chunk", () => {
  it("is written as plain as the text allows", () => {
    const chunk = PNGChunk.createText("Title", "Hello");
    expect(chunk.getPayload()).toEqual(bytes("Title\0Hello"));
    expect(chunk.toString()).toBe("tEXt @0 +23/11 (Title)");
    expect(chunk.validate()).toBe(true);
    chunk.getPayload()[7]++;
    expect(chunk.validate()).toBe(false);
  });

  it.each([
    ["tEXt", "café\x80", "", ""],
    ["zTXt", "é".repeat(3000), "", ""],
    ["iTXt", "日本", "", ""],
    ["iTXt", "日本".repeat(500), "ja", "Titel"],
    ["iTXt", "Größe", "de", ""],
  ] as const)("of the kind %s gives its text back", (kind, value, language, translatedKeyword) => {
    const chunk = PNGChunk.createText("Title", value, language, translatedKeyword);
    expect(PNGChunkType.toString(chunk.getType())).toBe(kind);
    expect(chunk.parseText()).toEqual({ keyword: "Title", value, language, translatedKeyword });
  });

  it("refuses what it cannot read or write", () => {
    const unknown = PNGChunk.create(PNGChunkType.zTXt, bytes("a\0\x01rest"));
    expect(() => unknown.parseText()).toThrow("Unsupported text compression method: 1");
    const noText = PNGChunk.create(PNGChunkType.gAMA, bytes("a\0b"));
    expect(() => noText.parseText()).toThrow("Not a text chunk");
    expect(() => PNGChunk.createText("k".repeat(80), "")).toThrow("PNG keyword must not exceed 79");
  });

  it("does not unfold to gigabytes", async () => {
    const zeros = new Blob([new Uint8Array(20 * 1024 * 1024)]).stream();
    const compressed = new Response(zeros.pipeThrough(new CompressionStream("deflate")));
    const bomb = new Uint8Array(await compressed.arrayBuffer());
    const chunk = PNGChunk.create(PNGChunkType.zTXt, bomb, "a\0");
    expect(() => chunk.parseText()).toThrow("Compressed data exceed");
  });
});
