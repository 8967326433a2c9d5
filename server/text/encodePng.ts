import { promisify } from "node:util";
import { crc32, deflate } from "node:zlib";

/** A picture of one colour; `covers` tells for each pixel how opaque it is, 0 to 1. */
export async function encodePng(
  covers: Float32Array,
  width: number,
  [red, green, blue]: readonly [number, number, number],
): Promise<Buffer> {
  const height = covers.length / width;
  const stride = 1 + width * 4; // Each row begins with the number of its filter, here none.
  const rows = Buffer.alloc(stride * height);
  for (let y = 0, i = 0; y < height; y++) {
    for (let x = 0, o = y * stride + 1; x < width; x++, o += 4) {
      rows[o] = red;
      rows[o + 1] = green;
      rows[o + 2] = blue;
      rows[o + 3] = Math.round(covers[i++]! * 255);
    }
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 6], 8); // Eight bits for each of red, green, blue and opacity.
  return Buffer.concat([
    Buffer.from("\x89PNG\r\n\x1a\n", "latin1"),
    chunk("IHDR", header),
    chunk("IDAT", await promisify(deflate)(rows)),
    chunk("IEND", Buffer.alloc(0)),
  ]);
}

function chunk(name: string, data: Buffer): Buffer {
  const content = Buffer.concat([Buffer.from(name, "latin1"), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  frame.writeUInt32BE(crc32(content), 4);
  return Buffer.concat([frame.subarray(0, 4), content, frame.subarray(4)]);
}
