import { sleep } from "@/zirca/async";
import { createCanvas } from "@/zirca/graphics";
import type { ShaderFilter } from "./ShaderFilter";
import { getWebGLScope, type WebGLScope } from "./WebGLScope";
import { getWebGLContext } from "./webgl";

const WIDTH = 512;
const HEIGHT = 256;
const BLOCK_BYTES = 4 * WIDTH * HEIGHT;

/** Milliseconds of work after which other tasks of the page get their turn. */
const TIME_SLICE = 12;

/** Milliseconds for which the page goes on while the card compiles, instead of waiting for it. */
const COMPILE_TIME = 32;

interface Target {
  readonly texture: WebGLTexture;
  readonly framebuffer: WebGLFramebuffer;
}

/**
 * Where the graphics card filters pictures. The filters look at each pixel alone, so the pixels need
 * not keep their places: pictures of any size pass through in blocks of one shape.
 */
class FilterCanvas {
  private readonly scope: WebGLScope;
  private readonly input: WebGLTexture;
  /** Each filter draws into one of them what it reads from the other. */
  private readonly targets: readonly [Target, Target];
  private readonly pixels = new Uint8Array(BLOCK_BYTES);
  /** The ids of the filters whose programs are compiled. */
  private readonly known = new Set<string>();

  private constructor(private readonly gl: WebGLRenderingContext) {
    this.scope = getWebGLScope(gl);
    this.input = this.createTexture();
    this.targets = [this.createTarget(), this.createTarget()];
    gl.viewport(0, 0, WIDTH, HEIGHT);
  }

  static create(): FilterCanvas | null {
    const gl = getWebGLContext(createCanvas(1, 1), { antialias: false });
    return gl && new FilterCanvas(gl);
  }

  isLost(): boolean {
    return this.gl.isContextLost();
  }

  /**
   * Starts compiling the program of a filter that is new to the card, most of which happens only at
   * its first drawing. Returns whether it was new.
   */
  warmUp(filter: ShaderFilter): boolean {
    if (this.known.has(filter.getId())) return false;
    this.known.add(filter.getId());
    this.drawPixels([filter]);
    this.gl.flush();
    return true;
  }

  /** Filters one block in place. False, with the block unchanged, when the context was lost. */
  draw(filters: readonly ShaderFilter[], block: ImageDataArray): boolean {
    const { gl } = this;
    this.pixels.set(block);
    this.drawPixels(filters);
    gl.readPixels(0, 0, WIDTH, HEIGHT, gl.RGBA, gl.UNSIGNED_BYTE, this.pixels);
    // A lost context does nothing and says nothing.
    if (this.isLost()) return false;
    block.set(this.pixels.subarray(0, block.length));
    return true;
  }

  private drawPixels(filters: readonly ShaderFilter[]): void {
    const { TEXTURE_2D, RGBA, UNSIGNED_BYTE } = this.gl;
    let image = this.input;
    let pass = 0;
    try {
      this.gl.activeTexture(this.gl.TEXTURE0);
      this.gl.bindTexture(TEXTURE_2D, image);
      this.gl.texSubImage2D(TEXTURE_2D, 0, 0, 0, WIDTH, HEIGHT, RGBA, UNSIGNED_BYTE, this.pixels);
      for (const filter of filters) {
        const { framebuffer, texture } = this.targets[pass % 2];
        this.gl.bindFramebuffer(this.gl.FRAMEBUFFER, framebuffer);
        pass = filter.executeGL(this.scope, image, false, pass);
        image = texture;
      }
    } catch (error) {
      if (!this.isLost()) throw error;
    }
  }

  private createTexture(): WebGLTexture {
    const { gl } = this;
    return this.scope.createTexture(new ImageData(WIDTH, HEIGHT), { filter: gl.NEAREST });
  }

  private createTarget(): Target {
    const { gl } = this;
    const texture = this.createTexture();
    const framebuffer = gl.createFramebuffer();
    gl.bindFramebuffer(gl.FRAMEBUFFER, framebuffer);
    gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
    return { texture, framebuffer };
  }
}

let current: FilterCanvas | null = null;
let wasLost = false;

/** The canvas of all filter work. Null when the card was lost and the page gets no other context. */
function getFilterCanvas(): FilterCanvas | null {
  if (current?.isLost()) {
    current = null;
    wasLost = true;
  }
  current ??= FilterCanvas.create();
  if (!current && !wasLost) throw new Error("Could not initialize WebGL context");
  return current;
}

/** Applies the filters in order on the graphics card; what it loses, the processor does again. */
export async function drawFilters(
  filters: readonly ShaderFilter[],
  { data }: ImageData,
): Promise<void> {
  let canvas = getFilterCanvas();
  for (const filter of filters) {
    if (canvas?.warmUp(filter)) await sleep(COMPILE_TIME);
  }

  let sliceStart = performance.now();
  for (let start = 0; start < data.length; start += BLOCK_BYTES) {
    if (performance.now() - sliceStart > TIME_SLICE) {
      await sleep();
      sliceStart = performance.now();
    }
    const block = data.subarray(start, start + BLOCK_BYTES);
    if (canvas?.draw(filters, block)) continue;

    for (const filter of filters) filter.executeRange(block, block, 0, block.length);
    if (canvas) canvas = getFilterCanvas();
  }
}
