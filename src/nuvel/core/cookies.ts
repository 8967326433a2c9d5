import { register } from "./registry";

export interface CookieOptions {
  /** A date, or minutes from now. */
  readonly expires?: Date | number;
  readonly path?: string;
  readonly domain?: string;
  readonly secure?: boolean;
}

const MINUTE = 60_000;

export class Cookies {
  static {
    register(this, "nuvel.Cookies");
  }

  get(name: string): string | null {
    const prefix = `${encodeURIComponent(name)}=`;
    const entry = document.cookie.split("; ").find((cookie) => cookie.startsWith(prefix));
    return entry === undefined ? null : decodeURIComponent(entry.slice(prefix.length));
  }

  /** Null deletes the cookie. */
  set(name: string, value: string | null | undefined, options: CookieOptions = {}): void {
    const isDeleted = value === null || value === undefined;
    const expires = isDeleted ? -1 : options.expires;
    const date = typeof expires === "number" ? new Date(Date.now() + expires * MINUTE) : expires;
    const parts = [
      `${encodeURIComponent(name)}=${encodeURIComponent(value ?? "")}`,
      date && `expires=${date.toUTCString()}`,
      options.path && `path=${options.path}`,
      options.domain && `domain=${options.domain}`,
      options.secure && "secure",
    ];
    // biome-ignore lint/suspicious/noDocumentCookie: the cookie store exists on secure pages only
    document.cookie = parts.filter(Boolean).join("; ");
  }

  /** The path and domain must be those with which the cookie was set. */
  remove(name: string, options: CookieOptions = {}): void {
    this.set(name, null, options);
  }
}

export const cookies = new Cookies();
