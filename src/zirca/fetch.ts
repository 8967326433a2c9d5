import { error, RuntimeException } from "./errors";

/** An HTTP client with its own kinds of messages. */
type HTTPClient = Pick<typeof globalThis, "fetch" | "Headers" | "Request" | "Response">;

/**
 * A desktop shell may offer its host process's client under this name, which is free of the page's limits.
 * Without one the platform's client serves.
 */
const { desktopHTTPClient: client = globalThis } = globalThis as { desktopHTTPClient?: HTTPClient };

/** The HTTP client's own kinds, so that callers need not care which client is in use. */
export const { Headers, Request, Response } = client;
export type Headers = globalThis.Headers;
export type Request = globalThis.Request;
export type Response = globalThis.Response;

/** A server's answer with an error status. */
@error("FetchError")
export class FetchError extends RuntimeException {
  constructor(
    private readonly request: Request,
    private readonly response: Response,
  ) {
    super(
      `${request.method} ${request.url} failed with status code ${response.status}: ${response.statusText}`,
    );
  }

  getRequest(): Request {
    return this.request;
  }

  getResponse(): Response {
    return this.response;
  }
}

interface Results {
  text: string;
  html: Document;
  xml: Document;
  form: FormData;
  blob: Blob;
  buffer: ArrayBuffer;
  json: unknown;
}

const MIME_TYPES: Readonly<Record<keyof Results, string>> = {
  text: "text/plain",
  html: "text/html",
  xml: "application/xml",
  form: "application/x-www-form-urlencoded",
  blob: "binary/octet-stream",
  buffer: "binary/octet-stream",
  json: "application/json",
};

/** A class whose objects are made from JSON. */
export interface JSONReadable<T = unknown> {
  fromJSON(json: never): T;
}

/** What a request asks for. A text that names no known kind gives the response itself. */
export type AcceptType = string | JSONReadable;

export type FetchResult<Type extends AcceptType> = Type extends keyof Results
  ? Results[Type]
  : Type extends JSONReadable<infer T>
    ? Awaited<T>
    : Response;

export interface FetchOptions<Type extends AcceptType = AcceptType> extends RequestInit {
  readonly acceptType?: Type;
  /** Treat an error status like a success. */
  readonly resolveErrors?: boolean;
}

type DOMParserType = new () => Pick<DOMParser, "parseFromString">;

let customDOMParser: DOMParserType | null = null;

/**
 * Sends a request and gives the body in the wanted form, or the response when no form is asked for.
 * An error status fails with a {@link FetchError} unless `resolveErrors` is set.
 */
export function fetch<Type extends AcceptType>(
  input: RequestInfo | URL,
  init: Type | (FetchOptions<Type> & { readonly acceptType: Type }),
): Promise<FetchResult<Type>>;
export function fetch(
  input: RequestInfo | URL,
  init?: (FetchOptions & { readonly acceptType?: undefined }) | null,
): Promise<Response>;
export async function fetch(
  input: RequestInfo | URL,
  init?: AcceptType | FetchOptions | null,
): Promise<unknown> {
  const options = isOptions(init) ? init : undefined;
  const acceptType = isOptions(init) ? init.acceptType : init;

  const request = new Request(input, options);
  if (acceptType && !request.headers.has("Accept")) {
    request.headers.append("Accept", `${getMimeType(acceptType)}, */*; q=0.01`);
  }
  const response = await client.fetch(request);
  if (!response.ok && !options?.resolveErrors) throw new FetchError(request, response);
  return convert(response, acceptType);
}

/** Sets the parser of XML and HTML documents for hosts that have none. */
fetch.setDOMParser = (parser: DOMParserType | null): void => {
  customDOMParser = parser;
};

function isOptions(init: AcceptType | FetchOptions | null | undefined): init is FetchOptions {
  return typeof init === "object" && init !== null;
}

function getMimeType(acceptType: AcceptType): string {
  const known = typeof acceptType === "string" && Object.hasOwn(MIME_TYPES, acceptType);
  return MIME_TYPES[known ? (acceptType as keyof Results) : "json"];
}

async function convert(
  response: Response,
  acceptType: AcceptType | null | undefined,
): Promise<unknown> {
  if (acceptType && typeof acceptType !== "string") {
    return acceptType.fromJSON((await response.json()) as never);
  }
  switch (acceptType) {
    case "text":
      return response.text();
    case "html":
      return parseDocument(await response.text(), "text/html");
    case "xml":
      return parseDocument(await response.text(), "application/xml");
    case "form":
      return response.formData();
    case "blob":
      return response.blob();
    case "buffer":
      return response.arrayBuffer();
    case "json":
      return response.json();
    default:
      return response;
  }
}

function parseDocument(text: string, type: DOMParserSupportedType): Document {
  return new (customDOMParser ?? DOMParser)().parseFromString(text, type);
}
