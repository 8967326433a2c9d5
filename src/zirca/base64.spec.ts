/*
 * Checks encoding and decoding against known pairs, the platform's `btoa` and each other. Block
 * size, decoder choice and time slicing may change how the text is produced, but not the text. The
 * lenient cases fix what malformed input decodes to.
 */
import { describe, expect, it } from "vitest";
import { decodeBase64, encodeBase64 } from "./base64";
import { fromUTF8 } from "./string";

/**
 * The typed array keeps the low eight bits of each number. 5000 leaves a remainder of 2 when
 * divided by 3, so the encoded text ends in padding.
 */
const noise = Uint8Array.from({ length: 5000 }, (_, i) => (i * 7919) >> 3);

describe("base64", () => {
  it.each([
    ["", ""],
    ["M", "TQ=="],
    ["Ma", "TWE="],
    ["Man", "TWFu"],
    ["é", "w6k="],
  ])("of %j", (text, expected) => {
    expect(encodeBase64(text)).toBe(expected);
    expect(fromUTF8(decodeBase64(expected))).toBe(text);
  });

  it("gives the same text whatever the blocks", async () => {
    const whole = encodeBase64(noise);
    expect(whole).toBe(btoa(String.fromCharCode(...noise)));
    expect(encodeBase64(noise, { bufferSize: 5 })).toBe(whole);
    expect(encodeBase64(noise, { noTextDecoder: true })).toBe(whole);
    expect(await encodeBase64(noise, { bufferSize: 1000, maxEncodeTime: 0 })).toBe(whole);
    expect(decodeBase64(whole)).toEqual(noise);
  });

  it("gives other work a turn when it takes long", async () => {
    let turns = 0;
    const timer = setInterval(() => turns++, 0);
    // Blocks of 4 characters make 100,000 steps, with the clock checked after each one. The timers
    // are real here.
    await encodeBase64(new Uint8Array(300_000), { bufferSize: 4, maxEncodeTime: 1 });
    clearInterval(timer);
    expect(turns).toBeGreaterThan(0);
  });

  it.each([
    ["without padding", "TWE", "Ma"],
    ["with too much padding", "TWE===", "Ma"],
    ["a character outside the alphabet as 0", "T-E=", "L\x01"],
    ["a line break as 0", "TW\nu", "M`."],
    ["a single last character as nothing", "TWFuT", "Man"],
  ])("decodes %s", (_, encoded, expected) => {
    expect(fromUTF8(decodeBase64(encoded))).toBe(expected);
  });

  it("decodes the rest of a text from an offset", () => {
    const url = "data:;base64,TWFu";
    expect(fromUTF8(decodeBase64(url, url.indexOf(",") + 1))).toBe("Man");
  });
});
