/*
 * Exercises uploads, renditions, header reading and text drawing, for the most part over HTTP
 * against one started shop. All suites share that shop and its client, and the first suite uploads
 * its photo once for its tests, one of which restarts the shop. The EXIF suite builds its bytes by
 * hand and calls the reader directly. Where pixels matter, the real codecs decode the answers.
 */
import { crc32 } from "node:zlib";
import { beforeAll, describe, expect, it } from "vitest";
import type { RenderedTextRecord, ServerPictureRecord } from "../../src/qem/records/pictures";
import { Client, uploadForm } from "../testing/Client";
import { photo, profile } from "../testing/photo";
import { startShop } from "../testing/startShop";
import { codecs } from "./codecs";
import { readPictureInfo } from "./readPictureInfo";

const shop = startShop();
let client: Client;
beforeAll(async () => {
  client = await Client.open(shop.url);
});

describe("an uploaded photo", () => {
  let picture: ServerPictureRecord;
  const rendition = async (query: string) => {
    const response = await client.fetch(`qem/picture/${picture.id}${query}`);
    const bytes = Buffer.from(await response.arrayBuffer());
    return { bytes, info: readPictureInfo(bytes) };
  };

  beforeAll(async () => {
    // Hexadecimal drops leading zeros, so the sum is padded to its eight digits.
    const sum = crc32(photo).toString(16).padStart(8, "0");
    const token = await client.upload(photo, sum);
    picture = await client.get(`qem/upload/${token}/picture`);
  });

  it("is described by its stored pixels and its orientation", () => {
    // Orientation 6 means a quarter turn for the viewer, yet the size stays 64 by 32, as the rows
    // are stored.
    expect(picture).toMatchObject({
      location: 1,
      title: "plage.jpg",
      fileSize: photo.length,
      mimeType: "image/jpeg",
      logicalSize: { width: 64, height: 32 },
      orientation: 6,
      url: `${shop.url}qem/picture/${picture.id}`,
    });
  });

  it("comes back as it was", async () => {
    // Without a size the stored bytes are due, orientation included, so the whole file is
    // compared.
    expect((await rendition("")).bytes.equals(photo)).toBe(true);
  });

  it("is scaled without turning it, and keeps its colours", async () => {
    const { bytes, info } = await rendition("?size=20x20");
    // The factor is the smaller of 20/64 and 20/32, that is 0.3125, which makes 20 by 10.
    expect(info?.size).toEqual({ width: 20, height: 10 });
    expect(info?.exif?.orientation).toBeUndefined();
    expect(bytes.includes(profile)).toBe(true);
  });

  it("loses its orientation also where it needs no scaling", async () => {
    const { info } = await rendition("?size=500x500");
    // A larger box doesn't enlarge the picture. Here the EXIF block stays and its orientation
    // becomes 1, while the scaled file above has none.
    expect(info).toMatchObject({ size: { width: 64, height: 32 }, exif: { orientation: 1 } });
  });

  it("is known after a restart, by its upload's token too", async () => {
    // Taken before the restart and used after it, so the link from token to picture has to survive
    // too.
    const token = await client.upload(photo);
    await shop.restart();
    const { id } = await client.get<ServerPictureRecord>(`qem/upload/${token}/picture`);
    // The answer names only the ids that fail; both real ones must be absent from it.
    expect(await client.post("qem/pictures/validate", [id, picture.id, "gone"])).toEqual({
      gone: "PICTURE_NOT_FOUND",
    });
  });
});

describe("a preview", () => {
  const upload = async (file: Uint8Array) => {
    const token = await client.upload(new Uint8Array(file));
    return (await client.get<ServerPictureRecord>(`qem/upload/${token}/picture`)).id;
  };
  const preview = async (id: string, query: string) => {
    const response = await client.fetch(`qem/picture/${id}?${query}`);
    return new Uint8Array(await response.arrayBuffer());
  };

  /** Red on the left, on the right nothing that could be seen. */
  const halfRed = { width: 8, height: 4, data: new Uint8ClampedArray(8 * 4 * 4) };
  for (let i = 0; i < halfRed.data.length; i += 4) {
    // i / 4 is the pixel and its remainder by 8 the column: 0 to 3 are opaque red, 4 to 7 green
    // with opacity 0. A scaler that ignores opacity would let that green bleed in.
    const isLeft = (i / 4) % 8 < 4;
    halfRed.data.set(isLeft ? [255, 0, 0, 255] : [0, 255, 0, 0], i);
  }

  it.each(["image/png", "image/webp"] as const)("of %s stays transparent", async (type) => {
    const codec = await codecs[type]();
    const id = await upload(new Uint8Array(await codec.encode(halfRed)));
    const bytes = await preview(id, "size=3x3");
    expect(readPictureInfo(Buffer.from(bytes))?.mimeType).toBe(type);
    const { width, height, data } = await codec.decode(bytes.buffer);
    // The factor is 3/8, and 4 rows times 0.375 are 1.5, rounded to 2.
    expect([width, height]).toEqual([3, 2]);
    // Skips one pixel to reach the middle one, which covers red and unseen green in equal parts. A
    // plain mean would give both colours about 128 and a difference near 0.
    const [red, green] = data.subarray(4);
    expect(red! - green!).toBeGreaterThan(150); // Nothing of the unseen green.
    // The opacities of the first row: all red, half and half, all unseen.
    expect([data[3], data[7], data[11]]).toEqual([255, 128, 0]);
  });

  it("has the colours that it is asked for", async () => {
    const bytes = await preview(await upload(photo), "size=8x8&transformations=filter%3Dgrayscale");
    const { data } = await (await codecs["image/jpeg"]()).decode(bytes.buffer);
    expect(data[0]).toBe(data[1]);
  });

  it("of a damaged photo is the photo itself, of which browsers show what they can", async () => {
    const damaged = Buffer.from(photo);
    // Behind the marker and the length, two bytes each, the table's contents are overwritten. The
    // length stays right, so the header can still be read although the pixels can't be decoded.
    const huffmanTable = damaged.indexOf(Buffer.from([0xff, 0xc4]));
    damaged.fill(0xff, huffmanTable + 4, huffmanTable + 20);
    const bytes = await preview(await upload(damaged), "size=8x8");
    // The full 64 by 32 instead of 8 by 4 shows that nothing was scaled; the orientation is reset
    // all the same.
    expect(readPictureInfo(Buffer.from(bytes))).toMatchObject({
      size: { width: 64, height: 32 },
      exif: { orientation: 1 },
    });
  });
});

describe("the orientation in a big-endian EXIF block", () => {
  const read = (mark: string, ...entries: string[]) => {
    // The mark, the number 42, the directory's offset 8 and a count of entries. The count has one
    // digit here, so at most nine entries fit.
    const tiff = Buffer.from(`${mark}002a00000008000${entries.length}${entries.join("")}`, "hex");
    // The segment's length counts its own two bytes and the six of "Exif\0\0", hence 8 more than
    // the TIFF part. It is written as one byte, so that part must stay below 248 bytes.
    const head = Buffer.from([0xff, 0xd8, 0xff, 0xe1, 0, tiff.length + 8]);
    // The new head replaces the start marker and the 36 bytes behind it. The other segments must
    // follow, as the reader answers only once it meets a scan.
    const rest = photo.subarray(2 + 36);
    return readPictureInfo(Buffer.concat([head, Buffer.from("Exif\0\0"), tiff, rest]))?.exif;
  };
  // Tag, type 3, count 1, then the value. In big-endian order a short fills the first half of the
  // four-byte field, and zeros the rest.
  const short = (value: number) => `0112000300000001000${value}0000`;

  // Each list starts with the byte order mark, and directory entries follow. "4d4d" is "MM";
  // "4d00" is no known mark, so its entry goes unread.
  it.each([
    ["the first of two", ["4d4d", short(6), short(3)], 6],
    ["a long number too", ["4d4d", "011200040000000100000006"], 6],
    ["kept beside a pointer that leads outside", ["4d4d", short(6), "8769000400000001ffff0000"], 6],
    ["nothing behind another mark", ["4d00", short(6)], undefined],
  ])("is %s", (_, [mark = "", ...entries], expected) => {
    expect(read(mark, ...entries)?.orientation).toBe(expected);
  });
});

describe("an upload", () => {
  const claiming = (side: number) => {
    const file = Buffer.from(photo);
    const frame = file.indexOf(Buffer.from([0xff, 0xc0]));
    // In a frame header the height stands 5 bytes behind the marker's start and the width 7.
    for (const offset of [5, 7]) file.writeUInt16BE(side, frame + offset);
    return Uint8Array.from(file);
  };

  const attempt = async (file: Uint8Array<ArrayBuffer>, checksum?: string, token?: string) => {
    // Registers each time, so that an attempt without a token of its own fails for its file and
    // not for its token.
    const registered = await client.post<{ token: string }>("qem/upload/register");
    const form = uploadForm(token ?? registered.token, file, checksum);
    return await client.refusal("POST", "qem/upload", form);
  };

  // Status 415 is for files whose header rules them out, 400 for a good photo whose checksum
  // doesn't match.
  it.each([
    ["of no photo", Uint8Array.from(Buffer.from("GIF89a, perhaps")), undefined, 415],
    ["that ends within its header", photo.slice(0, 30), undefined, 415],
    ["without pixels", claiming(0), undefined, 415],
    ["of 256 megapixels", claiming(16_000), undefined, 415],
    ["that arrives damaged", photo, "00000000", 400],
  ])("%s is refused", async (_, file, checksum, status) => {
    expect((await attempt(file, checksum)).status).toBe(status);
  });

  it("names unsupported formats, so that clients don't try again", async () => {
    // Five bytes are enough to compare the signatures of JPEG and PNG, so this is an unknown
    // format and not a short file.
    const { type } = await attempt(Uint8Array.from([1, 2, 3, 4, 5]));
    expect(type).toBe("uploadFileUnsupportedFormat");
  });

  it("needs a registration, which is good for one file", async () => {
    expect((await attempt(photo, undefined, "unknown")).status).toBe(404);
    const token = await client.upload(photo);
    // The same bytes may come again under a used token; a file that is one byte shorter may not.
    await client.request("POST", "qem/upload", uploadForm(token, photo));
    expect((await attempt(photo.slice(0, -1), undefined, token)).status).toBe(400);
  });
});

describe("a text of a design", () => {
  const render = async (text: string, size = { width: 60, height: 20 }) =>
    await client.post<RenderedTextRecord>("qem/composition/textimage?size=300", {
      type: "text",
      size,
      text: `<p style="text-align:right"><span style="font-family:&quot;Roboto&quot;;font-size:10mm;line-height:10mm;color:#cc0000">${text}</span></p>`,
    });

  it("becomes a picture with its longer side as asked", async () => {
    // 60 by 20 at a longer side of 300 is a scale of 5, hence 300 by 100.
    const { image, overflow, unrenderableCharacters } = await render("Été &amp; mer");
    expect(readPictureInfo(Buffer.from(image, "base64"))).toMatchObject({
      mimeType: "image/png",
      size: { width: 300, height: 100 },
    });
    expect({ overflow, unrenderableCharacters }).toEqual({
      overflow: false,
      unrenderableCharacters: [],
    });
  });

  it.each([
    ["of a vast size", { font: { size: 1e306 }, lineHeight: "5mm", text: "<p>aaaa</p>" }],
    ["without end", { text: "<p>".repeat(40_000) }],
    ["longer than any page", { text: `<p>${"a ".repeat(10_000)}</p>` }],
    [
      "whose letters cover each other",
      { lineHeight: "0.01mm", text: `<p>${"@ ".repeat(4000)}</p>` },
    ],
    ["with a character beyond all", { text: "<p>&#99999999;</p>" }],
  ])("%s is refused", async (_, members) => {
    const element = { size: { width: 60, height: 20 }, ...members };
    // 4096 is the largest size that the route takes, so the refusal is due to the text.
    const path = "qem/composition/textimage?size=4096";
    expect((await client.refusal("POST", path, element)).status).toBe(400);
  });

  it("may have thousands of words, each of which is measured once", async () => {
    expect((await render("a ".repeat(4999))).overflow).toBe(true);
  });

  it("tells when it doesn't fit or can't be written", async () => {
    // Lines are 10 high in a box of 20, so a third line overflows.
    expect((await render("Trois lignes dans une petite boîte")).overflow).toBe(true);
    // The blank and the accented letters aren't reported, only the character that the font lacks.
    expect((await render("été 夏")).unrenderableCharacters).toEqual(["夏"]);
  });
});
