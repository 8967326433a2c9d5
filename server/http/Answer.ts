export type Encoding = "br" | "gzip";

/** What a handler answers with. Bodies of text types are compressed on the way out. */
export interface Answer {
  readonly status: number;
  readonly type: string | null;
  readonly body: string | Uint8Array | null;
  readonly headers?: Readonly<Record<string, string>>;
  /** The body as it was compressed beforehand, if it was. */
  readonly compressed?: (encoding: Encoding) => Promise<Uint8Array | undefined>;
}

/** May be kept for ever: the URL changes with the content. */
export const FOREVER = { "cache-control": "private, max-age=31536000, immutable" };

/** May be kept, but has to be asked for again each time; the answer then is short. */
export const REVALIDATE = { "cache-control": "no-cache" };

const NEVER = { "cache-control": "no-store" };

export function json(value: unknown, status = 200): Answer {
  return {
    status,
    type: "application/json; charset=utf-8",
    body: JSON.stringify(value),
    headers: NEVER,
  };
}

/** Clients read an empty body as null; any other text than JSON would be a failure to them. */
export const empty: Answer = { status: 200, type: null, body: null, headers: NEVER };

export function html(page: string): Answer {
  return { status: 200, type: "text/html; charset=utf-8", body: page, headers: NEVER };
}

export function file(
  type: string,
  body: string | Uint8Array,
  headers: Readonly<Record<string, string>> = REVALIDATE,
): Answer {
  return { status: 200, type, body, headers };
}

export function redirect(location: string): Answer {
  return { status: 303, type: null, body: null, headers: { ...NEVER, location } };
}
