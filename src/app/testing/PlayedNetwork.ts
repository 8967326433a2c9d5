/** A request as it reaches a played server. */
export interface Call {
  readonly method: string;
  /** Without the server's own URL. */
  readonly path: string;
  readonly query: URLSearchParams;
  // biome-ignore lint/suspicious/noExplicitAny: each route knows what comes to it
  readonly body: any;
}

/** Status 0 stands for a lost connection. */
export interface Reply {
  readonly status: number;
  readonly body?: unknown;
}

/**
 * Answers all requests of the page, in place of the browser, and lets nobody wait for a timer of up to `shortDelay`
 * milliseconds: a whole history of a customer then takes milliseconds.
 */
export class PlayedNetwork {
  private readonly browser = {
    XMLHttpRequest: window.XMLHttpRequest,
    setTimeout: window.setTimeout,
    clearTimeout: window.clearTimeout,
  };
  private readonly tasks = new Map<number, () => void>();
  private lastTask = 2 ** 40;
  private readonly channel = new MessageChannel();

  constructor(answer: (call: Call) => Reply, shortDelay = 0) {
    this.channel.port1.onmessage = ({ data }) => {
      const task = this.tasks.get(data);
      this.tasks.delete(data);
      task?.();
    };
    const soon = (task: () => void) => this.soon(task);
    const { setTimeout, clearTimeout } = this.browser;
    Object.assign(window, {
      XMLHttpRequest: class {
        status = 0;
        statusText = "";
        responseText = "";
        readonly upload = { addEventListener() {} };
        onloadend?: () => void;
        private method = "";
        private url = "";

        addEventListener(): void {}
        setRequestHeader(): void {}

        open(method: string, url: string): void {
          [this.method, this.url] = [method, url];
        }

        send(body?: string | null): void {
          soon(() => {
            const { pathname, searchParams } = new URL(this.url, location.origin);
            const reply = answer({
              method: this.method,
              path: pathname.slice(1),
              query: searchParams,
              body: body ? JSON.parse(body) : null,
            });
            this.status = reply.status;
            const { body: text = null } = reply;
            this.responseText = typeof text === "string" ? text : JSON.stringify(text);
            soon(() => this.onloadend?.());
          });
        }
      },
      setTimeout: (task: () => void, delay = 0, ...args: []) =>
        delay > shortDelay ? setTimeout(task, delay, ...args) : soon(() => task(...args)),
      clearTimeout: (timer?: number) => {
        if (!this.tasks.delete(timer ?? 0)) clearTimeout(timer);
      },
    });
  }

  private soon(task: () => void): number {
    this.tasks.set(++this.lastTask, task);
    this.channel.port2.postMessage(this.lastTask);
    return this.lastTask;
  }

  /** Until nothing more happens by itself. */
  async settled(): Promise<void> {
    for (let quiet = 0; quiet < 3; quiet = this.tasks.size > 0 ? 0 : quiet + 1) {
      await new Promise<void>((resolve) => this.soon(resolve));
    }
  }

  end(): void {
    Object.assign(window, this.browser);
    this.channel.port1.close();
  }
}
