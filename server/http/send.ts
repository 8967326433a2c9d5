import { createHash } from "node:crypto";
import type { IncomingMessage, ServerResponse } from "node:http";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";
import { RecentBytes } from "../storage/RecentBytes";
import type { Answer, Encoding } from "./Answer";

const compressors = {
  br: (body: Uint8Array) =>
    promisify(brotliCompress)(body, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: (body: Uint8Array) => promisify(gzip)(body),
};

const COMPRESSIBLE = /^(text\/|application\/(json|wasm)|image\/svg|font\/ttf)/;
/** Bytes. A smaller body fits into one packet anyway. */
const MINIMUM = 1024;

/** Compressed bodies by their tags: scripts and fonts go out again and again. */
const compressed = new RecentBytes(64 * 1024 * 1024);

/** Sends an answer, compressed where that pays, or only its head when the client has it already. */
export async function send(
  request: IncomingMessage,
  response: ServerResponse,
  answer: Answer,
  cookies: readonly string[],
): Promise<void> {
  const { status, type, headers = {} } = answer;
  let body: Uint8Array = Buffer.from(answer.body ?? "");
  const isKept = headers["cache-control"] !== "no-store";
  const tag = createHash("sha1").update(body).digest("base64url");

  response.setHeaders(new Headers({ "x-content-type-options": "nosniff", ...headers }));
  if (cookies.length > 0) response.setHeader("set-cookie", cookies);
  if (type !== null) response.setHeader("content-type", type);
  if (isKept && status === 200) {
    response.setHeader("etag", `"${tag}"`);
    if (request.headers["if-none-match"]?.includes(tag)) {
      response.writeHead(304).end();
      return;
    }
  }

  if (type !== null && COMPRESSIBLE.test(type) && body.length >= MINIMUM) {
    response.setHeader("vary", "accept-encoding");
    const accepted = request.headers["accept-encoding"] ?? "";
    const encoding = (["br", "gzip"] as const).find((name) => accepted.includes(name));
    if (encoding) {
      body =
        (await answer.compressed?.(encoding)) ??
        (await compress(body, encoding, isKept ? `${encoding} ${tag}` : undefined));
      response.setHeader("content-encoding", encoding);
    }
  }
  response.setHeader("content-length", body.length);
  response.writeHead(status).end(request.method === "HEAD" ? undefined : body);
}

async function compress(
  body: Uint8Array,
  encoding: Encoding,
  key: string | undefined,
): Promise<Uint8Array> {
  const known = key === undefined ? undefined : compressed.get(key);
  if (known) return known;
  const result = await compressors[encoding](body);
  if (key !== undefined) compressed.set(key, result);
  return result;
}
