/*
 * Wraps fetch for tests, in layers: fetch keeps the cookies, send adds the body and the session's
 * token, request turns refusals into errors and parses JSON, and the short methods return just the
 * body. The session's state has to be read before anything is changed, which open takes care of.
 */
import type { ServerErrorRecord, SessionStateRecord } from "../../src/qem/records/session";

interface Result<T> {
  readonly status: number;
  readonly headers: Headers;
  readonly text: string;
  readonly body: T;
}

/** Speaks to the server as a browser with the application does: with cookies and the session's token. */
export class Client {
  /**
   * Values by name; attributes such as path or expiry aren't kept, so each cookie goes with every
   * request.
   */
  #cookies = new Map<string, string>();
  #state: SessionStateRecord | undefined;

  private constructor(private readonly url: string) {}

  static async open(url: string): Promise<Client> {
    const client = new Client(url);
    // Works without a state, because a GET carries no token; the cookies of this first answer are
    // kept for later requests.
    await client.readState();
    return client;
  }

  async readState(): Promise<SessionStateRecord> {
    // The only place that sets the state. When the server changes the token, for instance with a
    // new session, later requests carry the old one until this is called again.
    this.#state = await this.get<SessionStateRecord>("qem/session/state");
    return this.#state;
  }

  async get<T = unknown>(path: string): Promise<T> {
    return (await this.request<T>("GET", path)).body;
  }

  async post<T = unknown>(path: string, body?: unknown): Promise<T> {
    return (await this.request<T>("POST", path, body)).body;
  }

  async put<T = unknown>(path: string, body?: unknown): Promise<T> {
    return (await this.request<T>("PUT", path, body)).body;
  }

  async delete(path: string): Promise<void> {
    await this.request("DELETE", path);
  }

  /** The refusal that a request ends with. */
  async refusal(
    method: string,
    path: string,
    body?: unknown,
  ): Promise<ServerErrorRecord & { readonly status: number }> {
    // Goes through send, since request would throw at the very status that is wanted here. The
    // body has to be JSON with an "error" member.
    const { status, text } = await this.send(method, path, body);
    if (status < 400) throw new Error(`${method} ${path} was not refused: ${status} ${text}`);
    return { status, ...JSON.parse(text).error };
  }

  async request<T>(method: string, path: string, body?: unknown): Promise<Result<T>> {
    const result = await this.send(method, path, body);
    // Redirects aren't followed, so a status such as 303 passes as a result.
    if (result.status >= 400) {
      throw new Error(`${method} ${path} failed: ${result.status} ${result.text}`);
    }
    const isJson = result.headers.get("content-type")?.startsWith("application/json");
    // Other content gives null whatever T says; its text is still in the result.
    return { ...result, body: isJson ? JSON.parse(result.text) : null };
  }

  async send(method: string, path: string, body?: unknown): Promise<Omit<Result<never>, "body">> {
    // A form gets no content type here, because fetch sets one itself with the boundary that
    // separates the parts.
    const response = await this.fetch(path, {
      method,
      ...(body !== undefined && {
        body: body instanceof FormData ? body : JSON.stringify(body),
      }),
      headers: {
        ...(method !== "GET" && {
          [this.#state?.csrfHeaderName ?? ""]: this.#state?.csrfToken ?? "",
        }),
        ...(body !== undefined &&
          !(body instanceof FormData) && { "content-type": "application/json" }),
      },
    });
    return { status: response.status, headers: response.headers, text: await response.text() };
  }

  /** Cookies alone, as requests of images and forms are sent. */
  async fetch(path: string, { headers, ...init }: RequestInit = {}): Promise<Response> {
    const cookie = [...this.#cookies].map(([name, value]) => `${name}=${value}`).join("; ");
    // A caller's init may override the redirect mode, but the collected cookies come last and win
    // over a cookie header of its own.
    const response = await fetch(this.url + path, {
      redirect: "manual",
      ...init,
      headers: { ...(headers as Record<string, string>), cookie },
    });
    for (const line of response.headers.getSetCookie()) {
      // Of "sid=abc; Path=/" the name "sid" and the value "abc" remain.
      const [name = "", value = ""] = (line.split(";")[0] ?? "").split("=");
      this.#cookies.set(name, value);
    }
    return response;
  }

  async upload(file: Uint8Array<ArrayBuffer>, checksum = "NOCHECK"): Promise<string> {
    // The token is registered before the file is sent, and returned so that the caller can refer
    // to the upload.
    const { token } = await this.post<{ token: string }>("qem/upload/register");
    await this.request("POST", "qem/upload", uploadForm(token, file, checksum));
    return token;
  }
}

/** The checksum stands behind the file, as some clients send it. */
export function uploadForm(
  token: string,
  file: Uint8Array<ArrayBuffer>,
  checksum = "NOCHECK",
): FormData {
  // Fields are sent in the order in which they are set, so moving a line changes what the server
  // reads first.
  const form = new FormData();
  form.set("uploadToken", token);
  form.set("file", new Blob([file]), "plage.jpg");
  form.set("checksum", checksum);
  return form;
}
