import { sleep } from "@/zirca/async";
import { Filter } from "./Filter";
import { FilterSpline } from "./FilterSpline";
import { type Shader, type ShaderName, shaders } from "./shaders";
import type { TextureSource, WebGLScope } from "./WebGLScope";

type ShaderFilterId = ShaderName extends `${infer Id}Filter` ? Id : never;

/** Two triangles that cover the whole drawing. */
const VERTICES = new Int8Array([-1, -1, 1, -1, 1, 1, 1, 1, -1, 1, -1, -1]);

/** A filter that changes each pixel by itself, on the graphics card or on the processor. */
export abstract class ShaderFilter extends Filter {
  private readonly shader: Shader;

  constructor(id: ShaderFilterId) {
    super(id);
    this.shader = shaders[`${id}Filter`];
  }

  getGLSLShaderSource(): string {
    return this.shader.source;
  }

  /** By default the position of each option in its range; shaders ignore what they don't know. */
  getShaderOptions(): Record<string, number | FilterSpline> {
    const positions = this.getOptions().map((option) => [option.getId(), option.getFloat()]);
    return Object.fromEntries(positions);
  }

  /**
   * Draws the filtered image over the whole drawing of the context. `pass` numbers the filters that
   * follow each other; returned is the next number.
   */
  executeGL(
    scope: WebGLScope,
    source: TextureSource | WebGLTexture,
    flipY = true,
    pass = 0,
  ): number {
    const gl = scope.getContext();
    gl.clearColor(0, 0, 0, 0);
    gl.enable(gl.DEPTH_TEST);
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);

    const program = scope.getProgram(this);
    gl.useProgram(program);
    let unit = 0;
    const bindTexture = (name: string, getTexture: () => WebGLTexture) => {
      // First of all, since an upload binds its texture to the active unit too.
      gl.activeTexture(gl.TEXTURE0 + unit);
      gl.bindTexture(gl.TEXTURE_2D, getTexture());
      gl.uniform1i(gl.getUniformLocation(program, name), unit);
      unit++;
    };
    bindTexture("image", () => scope.getTexture(`image.${pass}`, source, { flipY }));
    for (const [name, value] of Object.entries(this.getShaderOptions())) {
      if (value instanceof FilterSpline) {
        bindTexture(name, () => scope.getTexture(`${this.getId()}.${name}.${pass}`, value));
      } else {
        gl.uniform1f(gl.getUniformLocation(program, name), value);
      }
    }

    const vertices = this.createVertices(gl);
    const position = gl.getAttribLocation(program, "pos");
    gl.enableVertexAttribArray(position);
    gl.vertexAttribPointer(position, 2, gl.BYTE, false, 0, 0);
    gl.drawArrays(gl.TRIANGLES, 0, VERTICES.length / 2);
    gl.deleteBuffer(vertices);
    return pass + 1;
  }

  async execute(source: ImageData, target = source): Promise<void> {
    const bytesPerStep = 4 * source.width * this.rowsPerStep;
    for (let start = 0; start < source.data.length; start += bytesPerStep) {
      const end = start + bytesPerStep;
      this.executeRange(source.data, target.data, start, Math.min(end, source.data.length));
      if (end <= source.data.length) await sleep();
    }
  }

  /** Changes only the pixels whose bytes lie from `start` to before `end`. */
  executeRange(source: ImageDataArray, target: ImageDataArray, start: number, end: number): void {
    const apply = this.shader.createOperation(this.getShaderOptions());
    const color = new Float64Array(3);
    for (let i = start; i < end; i += 4) {
      color[0] = source[i] / 255;
      color[1] = source[i + 1] / 255;
      color[2] = source[i + 2] / 255;
      apply(color);
      target[i] = 255 * color[0];
      target[i + 1] = 255 * color[1];
      target[i + 2] = 255 * color[2];
      target[i + 3] = source[i + 3];
    }
  }

  /** The bound buffer with the corners of the drawing. */
  createVertices(gl: WebGLRenderingContext): WebGLBuffer {
    const buffer = gl.createBuffer();
    if (!buffer) throw new Error("createBuffer() returned null");
    gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
    gl.bufferData(gl.ARRAY_BUFFER, VERTICES, gl.STATIC_DRAW);
    return buffer;
  }
}

export function hasOnlyShaderFilters(filters: readonly Filter[]): filters is ShaderFilter[] {
  return filters.every((filter) => filter instanceof ShaderFilter);
}
