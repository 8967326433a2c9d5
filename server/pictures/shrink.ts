import type { Pixels } from "./codecs";

/**
 * Makes a picture smaller. Each new pixel is the mean of the area that it covers, edges weighted by
 * their share, and colours by how opaque they are: what can't be seen has no say.
 */
export function shrink(source: Pixels, width: number, height: number): Pixels {
  const columns = sharesOf(source.width, width);
  const rows = sharesOf(source.height, height);
  const data = new Uint8ClampedArray(width * height * 4);
  // One more pixel than needed: the last old column gives its rest, which is nothing, to it.
  const line = new Float32Array((width + 1) * 4);
  let sum = new Float32Array(line.length);
  let next = new Float32Array(line.length);
  const pixels = source.data;
  const weight = (width * height) / (source.width * source.height);

  for (let y = 0, i = 0; y < source.height; y++) {
    line.fill(0);
    for (let x = 0; x < source.width; x++, i += 4) {
      const opacity = pixels[i + 3]!;
      const share = columns.share[x]! * opacity;
      const rest = opacity - share;
      const o = columns.target[x]! * 4;
      line[o] = line[o]! + pixels[i]! * share;
      line[o + 1] = line[o + 1]! + pixels[i + 1]! * share;
      line[o + 2] = line[o + 2]! + pixels[i + 2]! * share;
      line[o + 3] = line[o + 3]! + share;
      if (rest === 0) continue;
      line[o + 4] = line[o + 4]! + pixels[i]! * rest;
      line[o + 5] = line[o + 5]! + pixels[i + 1]! * rest;
      line[o + 6] = line[o + 6]! + pixels[i + 2]! * rest;
      line[o + 7] = line[o + 7]! + rest;
    }
    const share = rows.share[y]!;
    for (let o = 0; o < line.length; o++) {
      sum[o] = sum[o]! + line[o]! * share;
      next[o] = next[o]! + line[o]! * (1 - share);
    }
    const row = rows.target[y]!;
    if (rows.target[y + 1] === row) continue;
    for (let o = 0, to = row * width * 4; o < width * 4; o += 4, to += 4) {
      const opacity = sum[o + 3]!;
      if (opacity === 0) continue;
      data[to] = sum[o]! / opacity;
      data[to + 1] = sum[o + 1]! / opacity;
      data[to + 2] = sum[o + 2]! / opacity;
      data[to + 3] = opacity * weight;
    }
    [sum, next] = [next, sum.fill(0)];
  }
  return { width, height, data };
}

/** For each old row or column the new one that it begins in, and how much of it lies there; the rest falls to the next. */
function sharesOf(oldLength: number, length: number) {
  const target = new Int32Array(oldLength);
  const share = new Float32Array(oldLength);
  for (let i = 0; i < oldLength; i++) {
    const start = i * length;
    const place = Math.floor(start / oldLength);
    target[i] = place;
    share[i] = Math.min(1, ((place + 1) * oldLength - start) / length);
  }
  return { target, share };
}
