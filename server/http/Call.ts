import type { IncomingMessage } from "node:http";
import { badRequest, Failure } from "./Failure";

const MEGABYTE = 1024 * 1024;

/** For photos, and for projects, which carry their thumbnails along. */
const MAX_BODY = 64 * MEGABYTE;

/** One request, as handlers see it. */
export class Call {
  /** What the route's pattern names, set once the route is found. */
  params: Readonly<Record<string, string>> = {};

  readonly #cookies: string[] = [];
  #body?: Promise<Buffer>;

  constructor(
    readonly request: IncomingMessage,
    readonly method: string,
    /** Decoded, without a leading slash. */
    readonly path: string,
    readonly query: URLSearchParams,
  ) {}

  param(name: string): string {
    const value = this.params[name];
    if (value === undefined) throw new Error(`The route of ${this.path} has no parameter ${name}`);
    return value;
  }

  /** Host and port as the client wrote them: another server may stand in between. */
  get host(): string {
    return this.request.headers.host ?? `localhost:${this.request.socket.localPort}`;
  }

  /** Pictures and projects keep absolute URLs. */
  get origin(): string {
    return `http://${this.host}`;
  }

  cookie(name: string): string | undefined {
    for (const part of (this.request.headers.cookie ?? "").split(";")) {
      const [key, value] = part.trim().split("=");
      if (key === name) return value;
    }
    return undefined;
  }

  setCookie(name: string, value: string): void {
    this.#cookies.push(`${name}=${value}; Path=/; HttpOnly; SameSite=Lax`);
  }

  get cookiesToSet(): readonly string[] {
    return this.#cookies;
  }

  /** The JSON body. Other content types are refused: only they can come from forms of other sites. */
  async json(): Promise<unknown> {
    const type = this.request.headers["content-type"] ?? "";
    const body = await this.bytes();
    if (body.length === 0) return null;
    if (!type.startsWith("application/json")) throw badRequest(`Unexpected content type "${type}"`);
    try {
      return JSON.parse(body.toString("utf8"));
    } catch (error) {
      throw badRequest(`The body is not JSON: ${(error as Error).message}`);
    }
  }

  /** The JSON body as a record; lists, texts and nothing are refused. */
  async record(): Promise<Readonly<Record<string, unknown>>> {
    const body = await this.json();
    if (!isRecord(body)) throw badRequest(`Expected a record as body of ${this.path}`);
    return body;
  }

  /** A multipart or URL-encoded form. */
  async form(): Promise<FormData> {
    const type = this.request.headers["content-type"] ?? "";
    const body = await this.bytes();
    try {
      return await new Response(new Uint8Array(body), {
        headers: { "content-type": type },
      }).formData();
    } catch (error) {
      throw badRequest(`The body is not a form: ${(error as Error).message}`);
    }
  }

  /** The body as it is. Rejects when it doesn't come whole. */
  bytes(): Promise<Buffer> {
    this.#body ??= this.#read();
    return this.#body;
  }

  async #read(): Promise<Buffer> {
    const chunks: Buffer[] = [];
    let size = 0;
    for await (const chunk of this.request as AsyncIterable<Buffer>) {
      size += chunk.length;
      // Read to its end all the same: a client that is still sending would not see the answer.
      if (size <= MAX_BODY) chunks.push(chunk);
    }
    if (size > MAX_BODY) {
      throw new Failure(413, "TOO_LARGE", `Cet envoi dépasse ${MAX_BODY / MEGABYTE} Mo.`);
    }
    return Buffer.concat(chunks, size);
  }
}

export function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
