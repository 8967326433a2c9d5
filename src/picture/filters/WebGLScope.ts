/*
 * Keeps what is costly to create on a WebGL context, so that repeated drawings can share it.
 * getWebGLScope() gives each context one scope; a filter then asks it for its program, found by
 * shader source, and for textures, found by name. Textures are compared by the identity of their
 * source object, so a source changed in place is not uploaded again.
 */
import { FilterSpline } from "./FilterSpline";
import type { ShaderFilter } from "./ShaderFilter";
import { vertexShader } from "./shaders";

export type TextureSource = TexImageSource | FilterSpline;

/**
 * `filter` and `wrap` set both directions, and the more specific options win: NEAREST as `filter`
 * with LINEAR as `magFilter` shrinks with NEAREST and enlarges with LINEAR.
 */
export interface TextureOptions {
  readonly format?: GLenum;
  readonly filter?: GLenum;
  readonly minFilter?: GLenum;
  readonly magFilter?: GLenum;
  readonly wrap?: GLenum;
  readonly wrapS?: GLenum;
  readonly wrapT?: GLenum;
  readonly flipY?: boolean;
}

/**
 * Weak keys let a scope go together with its context, although the scope refers back to it.
 */
const scopes = new WeakMap<WebGLRenderingContext, WebGLScope>();

export function getWebGLScope(context: WebGLRenderingContext): WebGLScope {
  let scope = scopes.get(context);
  if (!scope) {
    scope = new WebGLScope(context);
    scopes.set(context, scope);
  }
  return scope;
}

/** The compiled programs and uploaded textures of one WebGL context. */
export class WebGLScope {
  /** By source, since every drawn picture brings copies of its filters. */
  private readonly programs = new Map<string, WebGLProgram>();
  private readonly textures = new Map<string, { source: TextureSource; texture: WebGLTexture }>();

  constructor(private readonly gl: WebGLRenderingContext) {}

  getContext(): WebGLRenderingContext {
    return this.gl;
  }

  getProgram(filter: ShaderFilter): WebGLProgram {
    const source = filter.getGLSLShaderSource();
    let program = this.programs.get(source);
    if (!program) {
      program = this.createProgram(source);
      // Stored only after success, so a program that failed to compile or link is tried again at
      // the next call.
      this.programs.set(source, program);
    }
    return program;
  }

  createProgram(fragmentSource: string): WebGLProgram {
    const { gl } = this;
    const program = gl.createProgram();
    if (!program) throw new Error("createProgram() returned null");
    gl.attachShader(program, this.createShader(gl.VERTEX_SHADER, vertexShader));
    gl.attachShader(program, this.createShader(gl.FRAGMENT_SHADER, fragmentSource));
    gl.linkProgram(program);
    // The status is also falsy on a lost context. FilterCanvas.drawPixels() relies on asking for
    // the loss before it passes such an error on.
    if (!gl.getProgramParameter(program, gl.LINK_STATUS)) {
      throw new Error(`Unable to link shader program: ${gl.getProgramInfoLog(program)}`);
    }
    return program;
  }

  createShader(type: GLenum, source: string): WebGLShader {
    const { gl } = this;
    const shader = gl.createShader(type);
    if (!shader) throw new Error("createShader() returned null");
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS)) {
      const stage = type === gl.VERTEX_SHADER ? "of the vertices" : "of the fragments";
      throw new Error(`Unable to compile shader ${stage}: ${gl.getShaderInfoLog(shader)}`);
    }
    return shader;
  }

  /** The texture of that name, uploaded again only for another source. A texture stands for itself. */
  getTexture(
    name: string,
    source: TextureSource | WebGLTexture,
    options?: TextureOptions,
  ): WebGLTexture {
    // This lets the result of one filter be the input of the next without an upload.
    if (source instanceof WebGLTexture) return source;
    const cached = this.textures.get(name);
    if (!cached) {
      const texture = this.createTexture(source, options);
      this.textures.set(name, { source, texture });
      return texture;
    }
    // The options count only at an upload; other options for the same source change nothing.
    if (cached.source !== source) {
      this.updateTexture(cached.texture, source, options);
      // Noted after the upload, so that one that throws is repeated next time.
      cached.source = source;
    }
    return cached.texture;
  }

  /**
   * The texture is not entered in the cache, so the caller has to keep it.
   */
  createTexture(source: TextureSource, options?: TextureOptions): WebGLTexture {
    const texture = this.gl.createTexture();
    if (!texture) throw new Error("createTexture() returned null");
    this.updateTexture(texture, source, options);
    return texture;
  }

  updateTexture(texture: WebGLTexture, source: TextureSource, options: TextureOptions = {}): void {
    const { gl } = this;
    const { format = gl.RGBA, filter = gl.LINEAR, wrap = gl.CLAMP_TO_EDGE } = options;
    gl.bindTexture(gl.TEXTURE_2D, texture);
    // This setting belongs to the context and outlasts the call, so it is set for every upload,
    // even to false.
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, options.flipY ?? false);
    if (source instanceof FilterSpline) {
      const bytes = source.getBytes();
      const { LUMINANCE } = gl;
      // One row of 256 single bytes. LUMINANCE repeats the byte in red, green and blue, so the
      // shaders can read it as `.r`.
      gl.texImage2D(gl.TEXTURE_2D, 0, LUMINANCE, 256, 1, 0, LUMINANCE, gl.UNSIGNED_BYTE, bytes);
    } else {
      gl.texImage2D(gl.TEXTURE_2D, 0, format, format, gl.UNSIGNED_BYTE, source);
    }
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, options.wrapS ?? wrap);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, options.wrapT ?? wrap);
    // Without mipmaps, WebGL's default for shrinking would leave the texture incomplete and it
    // would read as black.
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, options.minFilter ?? filter);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, options.magFilter ?? filter);
  }
}
