import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { createServer } from "node:net";
import type { findWebKit } from "../tools/webkit.mjs";
import { expect } from "./test";

/** How the driver names an element in its answers. */
const ELEMENT = "element-6066-11e4-a52e-4f735466cecf";

type Element = { readonly [ELEMENT]: string };

type Programs = NonNullable<ReturnType<typeof findWebKit>>;

async function findFreePort(): Promise<number> {
  const server = createServer().listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as { port: number };
  server.close();
  await once(server, "close");
  return port;
}

/**
 * A page in WebKit, by the driver's own protocol: Playwright drives only a WebKit that it has built itself.
 * Controls are found by the names that a screen reader says.
 */
export class WebKitPage {
  private session = "";

  private constructor(
    private readonly driverUrl: string,
    private readonly processes: readonly ChildProcess[],
  ) {}

  static async open({ browser, driver, display }: Programs): Promise<WebKitPage> {
    // The display chooses a free number and tells it.
    const screen = spawn(display, ["-displayfd", "3", "-screen", "0", "1280x900x24"], {
      detached: true,
      stdio: ["ignore", "ignore", "ignore", "pipe"],
    });
    const [number] = await once(screen.stdio[3]!, "data");
    const port = await findFreePort();
    const service = spawn(driver, [`--port=${port}`], {
      detached: true,
      stdio: "ignore",
      env: {
        ...process.env,
        DISPLAY: `:${String(number).trim()}`,
        // Without a graphics card the window would stay empty.
        WEBKIT_DISABLE_DMABUF_RENDERER: "1",
      },
    });
    const page = new WebKitPage(`http://127.0.0.1:${port}`, [service, screen]);
    const browserOptions = { binary: browser, args: ["--automation"] };
    const capabilities = { alwaysMatch: { "webkitgtk:browserOptions": browserOptions } };
    await expect(async () => {
      const { sessionId } = await page.send<{ sessionId: string }>("", { capabilities });
      page.session = `/${sessionId}`;
    }).toPass();
    return page;
  }

  /** Ends the programs with all that they have started; the driver's own end of a session can hang. */
  close(): void {
    for (const { pid } of this.processes) process.kill(-pid!, "SIGKILL");
  }

  private async send<Answer>(path: string, body: object): Promise<Answer> {
    const response = await fetch(`${this.driverUrl}/session${this.session}${path}`, {
      method: "POST",
      body: JSON.stringify(body),
    });
    const { value } = (await response.json()) as { value: Answer };
    if (!response.ok) throw new Error(`${path}: ${JSON.stringify(value)}`);
    return value;
  }

  /** Runs the function in the page. */
  run<Args extends readonly unknown[], Result>(
    script: (...args: Args) => Result,
    ...args: Args
  ): Promise<Result> {
    return this.send("/execute/sync", { script: `return (${script})(...arguments)`, args });
  }

  async goTo(url: string): Promise<void> {
    await this.send("/url", { url });
    await this.run(() => {
      const errors: string[] = [];
      Object.assign(window, { errors });
      const log = console.error;
      console.error = (...args) => {
        errors.push(args.join(" "));
        log(...args);
      };
      addEventListener("error", ({ message }) => errors.push(message));
      addEventListener("unhandledrejection", ({ reason }) => errors.push(String(reason)));
    });
  }

  /** What the page has written as an error, or not caught. */
  getErrors(): Promise<string[]> {
    return this.run(() => (window as unknown as { errors: string[] }).errors);
  }

  private find(name: string, selector: string): Promise<Element | null> {
    return this.run(
      (name, selector) => {
        const nameOf = (control: HTMLElement) =>
          control.ariaLabel ||
          (control instanceof HTMLInputElement && control.labels?.[0]?.textContent) ||
          control.textContent;
        return [...document.querySelectorAll<HTMLElement>(selector)]
          .reverse()
          .find(
            (control) =>
              control.checkVisibility() &&
              !control.matches(":disabled") &&
              nameOf(control)?.trim().startsWith(name),
          ) as unknown as Element | null;
      },
      name,
      selector,
    );
  }

  private async withControl(
    name: string,
    selector: string,
    use: (path: string) => Promise<unknown>,
  ): Promise<void> {
    await expect(async () => {
      const control = await this.find(name, selector);
      expect(control, name).toBeTruthy();
      await use(`/element/${control![ELEMENT]}`);
    }).toPass();
  }

  press(name: string): Promise<void> {
    const selector = "button, [role=button], input";
    return this.withControl(name, selector, (path) => this.send(`${path}/click`, {}));
  }

  fill(label: string, text: string): Promise<void> {
    return this.withControl(label, "input", async (path) => {
      await this.send(`${path}/clear`, {});
      await this.send(`${path}/value`, { text });
    });
  }

  async expectText(selector: string, text: string | RegExp): Promise<void> {
    const read = (selector: string) =>
      [...document.querySelectorAll<HTMLElement>(selector)].map((e) => e.textContent).join("\n");
    await expect.poll(() => this.run(read, selector)).toMatch(text);
  }

  async expectVisible(selector: string): Promise<void> {
    const isVisible = (selector: string) =>
      document.querySelector(selector)?.checkVisibility() ?? false;
    await expect.poll(() => this.run(isVisible, selector)).toBe(true);
  }

  /** Answers the file chooser that the button opens. Its own window would be out of reach. */
  async pickFile(button: string, file: string): Promise<void> {
    await this.run(() => {
      HTMLInputElement.prototype.click = function () {
        this.id = "asked-for-file";
        if (!this.isConnected) document.body.append(this);
      };
    });
    await this.press(button);
    await expect(async () => {
      const input = await this.run(
        () => document.getElementById("asked-for-file") as unknown as Element | null,
      );
      await this.send(`/element/${input![ELEMENT]}/value`, { text: file });
    }).toPass();
  }
}
