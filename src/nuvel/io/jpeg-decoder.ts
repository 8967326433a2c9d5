import moduleUrl from "@cwasm/jpeg-turbo/jpeg-turbo.wasm?url";
import { Dimension } from "../core/geometry";

/** Hands out a decoded picture line by line. */
export interface Scanlines {
  readonly width: number;
  readonly height: number;
  /** Bytes a pixel: 1 for grey, 3 for colour. */
  readonly components: 1 | 3;
  /** Writes the next line into the buffer; false when there are none left. */
  next(line: Uint8Array): boolean;
}

/** A JPEG picture that is scaled down while it is decoded, which is much cheaper than afterwards. */
export interface JpegDecoder {
  readonly dimension: Dimension;
  /** Decodes at `numerator` eighths of the full size. */
  decode(numerator: number): Scanlines;
}

/** The functions that the decoder module exports, as its library documents them. */
interface TurboJpeg {
  readonly memory: WebAssembly.Memory;
  malloc(size: number): number;
  tjInitDecompress(): number;
  tjDecompressHeader3(
    handle: number,
    source: number,
    sourceSize: number,
    width: number,
    height: number,
    subsampling: number,
    colorSpace: number,
  ): number;
  tjDecompress2(
    handle: number,
    source: number,
    sourceSize: number,
    target: number,
    width: number,
    pitch: number,
    height: number,
    format: number,
    flags: number,
  ): number;
}

const FORMAT_RGB = 0;
const FORMAT_GREY = 6;
const COLOR_SPACE_GREY = 2;
/** What the decoder leaves of the lines that a cut-off file no longer has. */
const MISSING = 128;

const fail = (name: string) => () => {
  throw new Error(`The JPEG decoder stopped in ${name}`);
};
const imports = {
  env: { setjmp: () => 0, longjmp: fail("longjmp") },
  wasi_snapshot_preview1: {
    environ_sizes_get: () => 0,
    environ_get: fail("environ_get"),
    proc_exit: fail("proc_exit"),
    fd_close: fail("fd_close"),
    fd_seek: fail("fd_seek"),
    fd_write: fail("fd_write"),
  },
};

let compiled: Promise<WebAssembly.Module> | null = null;

async function compile(): Promise<WebAssembly.Module> {
  compiled ??= fetch(moduleUrl)
    .then((response) => response.arrayBuffer())
    .then((bytes) => WebAssembly.compile(bytes));
  try {
    return await compiled;
  } catch (error) {
    // The next picture may find the network again.
    compiled = null;
    throw error;
  }
}

/** Whether this page may run the decoder: its security policy can forbid it. */
export async function isJpegDecoderAvailable(): Promise<boolean> {
  try {
    await compile();
    return true;
  } catch (error) {
    console.warn("The JPEG decoder is not available: %o", error);
    return false;
  }
}

/**
 * Every picture gets a module instance of its own: its memory goes with the picture, and a failure
 * inside leaves nothing behind for the next one.
 */
export async function createJpegDecoder(file: ArrayBuffer): Promise<JpegDecoder> {
  const { exports } = await WebAssembly.instantiate(await compile(), imports);
  const turbo = exports as unknown as TurboJpeg;
  const size = file.byteLength;
  const source = allocate(turbo, size);
  new Uint8Array(turbo.memory.buffer).set(new Uint8Array(file), source);

  const handle = turbo.tjInitDecompress();
  const at = allocate(turbo, 16);
  if (turbo.tjDecompressHeader3(handle, source, size, at, at + 4, at + 8, at + 12) !== 0) {
    throw new Error("The header of the JPEG file cannot be read");
  }
  const [fullWidth, fullHeight, , colorSpace] = new Int32Array(turbo.memory.buffer, at, 4);
  const isGrey = colorSpace === COLOR_SPACE_GREY;

  return {
    dimension: new Dimension(fullWidth, fullHeight),
    decode(numerator) {
      const width = Math.ceil((fullWidth * numerator) / 8);
      const height = Math.ceil((fullHeight * numerator) / 8);
      const pitch = width * (isGrey ? 1 : 3);
      const target = allocate(turbo, pitch * height);
      const format = isGrey ? FORMAT_GREY : FORMAT_RGB;
      const status = turbo.tjDecompress2(
        handle,
        source,
        size,
        target,
        width,
        pitch,
        height,
        format,
        0,
      );
      const pixels = new Uint8Array(turbo.memory.buffer, target, pitch * height);
      return new DecodedLines(pixels, width, height, status !== 0);
    },
  };
}

function allocate(turbo: TurboJpeg, size: number): number {
  const pointer = turbo.malloc(size);
  if (pointer === 0) {
    throw new Error(`No memory for ${size} bytes in the JPEG decoder`);
  }
  return pointer;
}

class DecodedLines implements Scanlines {
  readonly components: 1 | 3;
  private readonly pitch: number;
  private readonly count: number;
  private index = 0;

  constructor(
    private readonly pixels: Uint8Array,
    readonly width: number,
    readonly height: number,
    hasFlaws: boolean,
  ) {
    this.pitch = pixels.length / height;
    this.components = this.pitch === width ? 1 : 3;
    this.count = hasFlaws ? this.countFilledLines() : height;
  }

  next(line: Uint8Array): boolean {
    if (this.index >= this.count) {
      return false;
    }
    const start = this.index++ * this.pitch;
    line.set(this.pixels.subarray(start, start + this.pitch));
    return true;
  }

  /** The gap begins somewhere in a line and reaches to the end of the picture. */
  private countFilledLines(): number {
    let count = this.height;
    while (count > 0 && this.endsEmpty(count)) {
      count--;
    }
    return count;
  }

  private endsEmpty(lineCount: number): boolean {
    const end = lineCount * this.pitch;
    return this.pixels.subarray(end - this.components, end).every((value) => value === MISSING);
  }
}
