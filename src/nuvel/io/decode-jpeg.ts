import { isDecodableSize } from "./pixel-limit";

// This runs in the decoder's worker, or on the page where that can't be started.

export interface DecodingTask {
  readonly module: WebAssembly.Module;
  readonly file: ArrayBuffer;
  /** The least length of the longer side. */
  readonly size: number;
}

export interface DecodedJpeg {
  /** One byte a pixel for grey, three for colour. */
  readonly pixels: Uint8Array<ArrayBuffer>;
  readonly width: number;
  readonly height: number;
  /** Eighths of the full size. */
  readonly numerator: number;
  readonly hasFlaws: boolean;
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

/** The decoder scales by eighths: the fewest of them that still reach the wanted size. */
export function getNumerator(longerSide: number, size: number): number {
  return Math.min(8, Math.max(1, Math.ceil((size * 8) / longerSide)));
}

/**
 * Every picture gets a module instance of its own: its memory goes with the picture, and a failure
 * inside leaves nothing behind for the next one.
 */
export async function decodeJpeg({ module, file, size }: DecodingTask): Promise<DecodedJpeg> {
  const { exports } = await WebAssembly.instantiate(module, imports);
  const turbo = exports as unknown as TurboJpeg;
  const length = file.byteLength;
  const source = allocate(turbo, length);
  new Uint8Array(turbo.memory.buffer).set(new Uint8Array(file), source);

  const handle = turbo.tjInitDecompress();
  const at = allocate(turbo, 16);
  if (turbo.tjDecompressHeader3(handle, source, length, at, at + 4, at + 8, at + 12) !== 0) {
    throw new Error("The header of the JPEG file cannot be read");
  }
  const [fullWidth, fullHeight, , colorSpace] = new Int32Array(turbo.memory.buffer, at, 4);
  if (!isDecodableSize(fullWidth, fullHeight)) {
    throw new Error(`The JPEG file claims ${fullWidth} x ${fullHeight} pixels`);
  }

  const numerator = getNumerator(Math.max(fullWidth, fullHeight), size);
  const width = Math.ceil((fullWidth * numerator) / 8);
  const height = Math.ceil((fullHeight * numerator) / 8);
  const [format, components] = colorSpace === COLOR_SPACE_GREY ? [FORMAT_GREY, 1] : [FORMAT_RGB, 3];
  const pitch = width * components;
  const target = allocate(turbo, pitch * height);
  const status = turbo.tjDecompress2(
    handle,
    source,
    length,
    target,
    width,
    pitch,
    height,
    format,
    0,
  );
  const pixels = new Uint8Array(turbo.memory.buffer, target, pitch * height).slice();
  return { pixels, width, height, numerator, hasFlaws: status !== 0 };
}

function allocate(turbo: TurboJpeg, size: number): number {
  const pointer = turbo.malloc(size);
  if (pointer === 0) {
    throw new Error(`No memory for ${size} bytes in the JPEG decoder`);
  }
  return pointer;
}
