import { STORE_HOST } from "./records";

export type Connection = "wifi" | "ethernet" | "4g" | "none";

/** Browsers refuse this port at once. */
const NOWHERE = "http://localhost:9/";

/**
 * The web view's network. It answers for the project store's pseudo-host, and can go offline while the
 * device's own files stay within reach, which a browser's offline switch would cut off too.
 */
export class Network extends EventTarget {
  private connection: Connection = "wifi";

  constructor(private readonly deviceUrl: string) {
    super();
  }

  isOnline(): boolean {
    return this.connection !== "none";
  }

  /** Dispatches "change". */
  setConnection(connection: Connection): void {
    this.connection = connection;
    this.dispatchEvent(new Event("change"));
  }

  install(): void {
    Object.defineProperties(navigator, {
      onLine: { configurable: true, get: () => this.isOnline() },
      connection: { configurable: true, get: () => ({ type: this.connection }) },
    });

    const { fetch } = window;
    window.fetch = async (input, init) => {
      const url = input instanceof Request ? input.url : String(input);
      const target = this.route(url);
      if (target === url) return fetch(input, init);
      const { method, headers, signal } = new Request(url, input instanceof Request ? input : init);
      const body = input instanceof Request && method === "POST" ? await input.blob() : init?.body;
      return fetch(target, { method, headers, signal, body });
    };

    const { open } = XMLHttpRequest.prototype;
    const route = (url: string | URL) => this.route(String(url));
    XMLHttpRequest.prototype.open = function (
      method: string,
      url: string | URL,
      ...rest: unknown[]
    ) {
      Reflect.apply(open, this, [method, route(url), ...rest]);
    };
  }

  private route(address: string): string {
    const { href, host, pathname, search, protocol } = new URL(address, document.baseURI);
    if (host === STORE_HOST) return `${this.deviceUrl}store${pathname}${search}`;
    if (this.isOnline() || !protocol.startsWith("http")) return address;
    const isProxied = href.startsWith(`${this.deviceUrl}proxy/${location.host}/`);
    const isOnDevice = href.startsWith(this.deviceUrl) || pathname.startsWith("/as/");
    return isOnDevice && !isProxied ? address : NOWHERE;
  }
}
