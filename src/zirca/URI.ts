import { IllegalArgumentError, IllegalStateError } from "./errors";
import { expose } from "./expose";
import { type Equatable, isEqual } from "./protocols";

const LINE_TERMINATOR = /[\n\r\u2028\u2029]/;
const SCHEME = /^([A-Za-z][A-Za-z0-9+.-]*):/;
/** User info (user and password), host and port. */
const AUTHORITY = /^(?:(([^:/?#@]*)(?::([^@/?#]*))?)@)?([^:/?#]*)(?::(\d+))?/;
const PATH_QUERY_FRAGMENT = /^([^?#]*)(?:\?([^#]*))?(?:#(.*))?$/;
/** What may not stand in a URI. A "%" may when it begins an escape. */
const ILLEGAL = /[^A-Za-z0-9;,/?:@&=+$_.!~*'()#%-]+|%(?![0-9A-Fa-f]{2})/g;
const DRIVE = /^[A-Za-z]:/;

/**
 * An address in its parts. They are held as written, escapes included, so that an address which is
 * resolved or written back still names the same resource; the getters decode them. An escape that
 * stands for one of ; / ? : @ & = + $ , # is kept even then.
 */
@expose("zirca.URI")
export class URI implements Equatable {
  private readonly schemeSpecificPart: string;

  /** Without a scheme-specific part it is put together from the parts that follow it. */
  constructor(
    private readonly scheme: string | null,
    schemeSpecificPart: string | null = null,
    private readonly authority: string | null = null,
    private readonly userInfo: string | null = null,
    private readonly user: string | null = null,
    private readonly password: string | null = null,
    private readonly host: string | null = null,
    private readonly port: number | null = null,
    private readonly path: string | null = null,
    private readonly query: string | null = null,
    private readonly fragment: string | null = null,
  ) {
    this.schemeSpecificPart =
      schemeSpecificPart ??
      (authority !== null ? `//${authority}` : scheme ? "//" : "") +
        (path ?? "") +
        (query !== null ? `?${query}` : "") +
        (fragment !== null ? `#${fragment}` : "");
  }

  static fromString(text: string): URI {
    if (LINE_TERMINATOR.test(text)) throw new IllegalArgumentError(`Invalid URI: ${text}`);

    const scheme = SCHEME.exec(text)?.[1] ?? null;
    const specific = scheme === null ? text : text.slice(scheme.length + 1);
    if (scheme !== null && specific !== "" && !specific.startsWith("/")) {
      return new URI(scheme, specific);
    }
    // Raises the platform's error for a malformed escape here, not where a part is read later.
    decodeURI(specific);

    const hasAuthority = specific.startsWith("//");
    const [authority, userInfo, user, password, host, port] = hasAuthority
      ? AUTHORITY.exec(specific.slice(2))!
      : [""];
    const rest = hasAuthority ? specific.slice(2 + authority.length) : specific;
    const [, path, query, fragment] = PATH_QUERY_FRAGMENT.exec(rest)!;
    return new URI(
      scheme,
      specific,
      authority || null,
      userInfo,
      user,
      password,
      host || null,
      port === undefined ? null : Number(port),
      path,
      query,
      fragment,
    );
  }

  /** From a Windows path (known by its backslashes) or a POSIX path. */
  static fromFile(path: string): URI {
    const slashed = path.replaceAll("\\", "/");
    const isWindowsPath = slashed !== path;
    if (!isWindowsPath && SCHEME.test(path)) return URI.fromString(path);

    // In a file name these are characters like any other.
    const escaped = slashed.replace(/[%?#]/g, encodeURIComponent);
    if (isWindowsPath) return URI.fromString(DRIVE.test(slashed) ? `file:/${escaped}` : escaped);
    return URI.fromString(path.startsWith("/") ? `file:${escaped}` : escaped);
  }

  static fromJSON(text: string): URI {
    return URI.fromString(text);
  }

  toJSON(): string {
    return this.toString();
  }

  toString(): string {
    const text =
      this.scheme === null ? this.schemeSpecificPart : `${this.scheme}:${this.schemeSpecificPart}`;
    return text.replace(ILLEGAL, encodeURI);
  }

  getScheme(): string | null {
    return this.scheme;
  }

  getSchemeSpecificPart(): string {
    return this.isOpaque() ? this.schemeSpecificPart : decode(this.schemeSpecificPart);
  }

  getAuthority(): string | null {
    return decode(this.authority);
  }

  getUserInfo(): string | null {
    return decode(this.userInfo);
  }

  getUser(): string | null {
    return decode(this.user);
  }

  getPassword(): string | null {
    return decode(this.password);
  }

  getHost(): string | null {
    return decode(this.host);
  }

  getPort(): number | null {
    return this.port;
  }

  getPath(): string | null {
    return decode(this.path);
  }

  getQuery(): string | null {
    return decode(this.query);
  }

  getFragment(): string | null {
    return decode(this.fragment);
  }

  isAbsolute(): boolean {
    return this.scheme !== null;
  }

  isRelative(): boolean {
    return this.scheme === null && this.authority === null && !this.path?.startsWith("/");
  }

  /** Data URLs and mail addresses, for example, have no path. */
  isOpaque(): boolean {
    return this.path === null;
  }

  /** This address as seen from `base`; itself when it has a scheme or there is no base. */
  resolve(base?: URI | null): URI {
    if (!base || this.path === null || base.path === null || this.scheme !== null) return this;

    const place = this.authority !== null ? this : base;
    return new URI(
      base.scheme,
      null,
      place.authority,
      place.userInfo,
      place.user,
      place.password,
      place.host,
      place.port,
      this.isRelative() ? joinPaths(base.path, this.path, !base.isRelative()) : this.path,
      this.query,
      this.fragment,
    );
  }

  /** Whether scheme, host and port are those of `other` or, without one, of the document. */
  isSameOrigin(other?: URI | null): boolean {
    if (this.scheme === null && this.authority === null) return true;

    const current = other ?? getDocumentURI();
    return (
      current !== null &&
      this.scheme === current.scheme &&
      this.getHost() === current.getHost() &&
      this.port === current.port
    );
  }

  /** The path of a file URI, or of one without scheme, in the host's manner. */
  toFile(): string {
    if ((this.scheme && this.scheme !== "file") || this.path === null) {
      throw new IllegalStateError(`URI "${this}" cannot be converted into a file path`);
    }
    const path = decode(this.path, decodeURIComponent);
    if (path.startsWith("/") && DRIVE.test(path.slice(1))) {
      return path.slice(1).replaceAll("/", "\\");
    }
    return isWindowsHost() ? path.replaceAll("/", "\\") : path;
  }

  equals(other: unknown): boolean {
    // The decoded texts, since writing an address escapes what it was parsed with.
    return isEqual<URI>(this, other, function (uri) {
      return this.scheme === uri.scheme && decode(this.toString()) === decode(uri.toString());
    });
  }
}

/** The text of `uri` resolved against `base`. */
export function resolveURI(uri: string, base?: URI | string | null): string {
  return URI.fromString(uri).resolve(parse(base)).toString();
}

/** Whether the address `uri` has the origin of `current` or, without one, of the document. */
export function isSameOrigin(uri: string, current?: URI | string | null): boolean {
  return URI.fromString(uri).isSameOrigin(parse(current));
}

function parse(uri: URI | string | null | undefined): URI | null | undefined {
  return typeof uri === "string" ? URI.fromString(uri) : uri;
}

function decode<T extends string | null>(part: T, decoder = decodeURI): T {
  if (part === null) return part;
  try {
    return decoder(part) as T;
  } catch {
    // Not an escaped text after all, such as the bytes of a data URL: it stands for itself.
    return part;
  }
}

function joinPaths(base: string, path: string, isAbsolute: boolean): string {
  const segments = splitPath(base);
  if (!base.endsWith("/")) segments.pop();

  for (const segment of splitPath(path)) {
    if (segment !== "..") segments.push(segment);
    else if (segments.length > 0 && segments.at(-1) !== "..") segments.pop();
    else if (!isAbsolute) segments.unshift("..");
  }
  if (path.endsWith("/")) segments.push("");
  return (isAbsolute ? "/" : "") + segments.join("/");
}

function splitPath(path: string): string[] {
  return path.split("/").filter((segment) => segment !== "" && segment !== ".");
}

function getDocumentURI(): URI | null {
  return typeof document === "undefined" ? null : URI.fromString(document.location.href);
}

function isWindowsHost(): boolean {
  return /^win/i.test(globalThis.navigator?.platform ?? globalThis.process?.platform ?? "");
}
