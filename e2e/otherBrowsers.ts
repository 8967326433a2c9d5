import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, writeFileSync } from "node:fs";
import { connect, createServer, type Socket } from "node:net";
import type { findWebKit } from "../tools/otherBrowsers.mjs";
import { expect } from "./test";

/** How the drivers name an element in their answers. */
const ELEMENT = "element-6066-11e4-a52e-4f735466cecf";

type Element = { readonly [ELEMENT]: string };

/** What we ask for in the drivers' common protocol: Firefox goes by the names, WebKit's driver by the paths. */
const commands = {
  NewSession: "",
  Navigate: "/url",
  ExecuteScript: "/execute/sync",
  ElementClick: "/click",
  ElementClear: "/clear",
  ElementSendKeys: "/value",
};

interface Body {
  /** Names an element. */
  readonly id?: string;
  readonly [key: string]: unknown;
}

type Send = (command: keyof typeof commands, body: Body) => Promise<unknown>;

async function findFreePort(): Promise<number> {
  const server = createServer().listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as { port: number };
  server.close();
  await once(server, "close");
  return port;
}

/** One message from Firefox, which begins with the number of its bytes. */
async function readMessage(socket: Socket): Promise<unknown> {
  let bytes = Buffer.alloc(0);
  for (;;) {
    const [chunk] = await once(socket, "data");
    bytes = Buffer.concat([bytes, chunk]);
    const [length] = bytes.toString("latin1").split(":", 1);
    const message = bytes.subarray(length.length + 1);
    if (message.length > 0 && message.length >= Number(length)) return JSON.parse(String(message));
  }
}

/**
 * A page in a browser that Playwright can't drive, for it takes only a WebKit and a Firefox that it has built itself.
 * Controls are found by the names that a screen reader says.
 */
export class DrivenPage {
  private constructor(
    private readonly send: Send,
    private readonly processes: readonly ChildProcess[],
  ) {}

  static async openWebKit({
    browser,
    driver,
    display,
  }: NonNullable<ReturnType<typeof findWebKit>>): Promise<DrivenPage> {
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
    let session = `http://127.0.0.1:${port}/session`;
    const send: Send = async (command, body) => {
      const path = (body.id ? `/element/${body.id}` : "") + commands[command];
      const response = await fetch(session + path, { method: "POST", body: JSON.stringify(body) });
      const { value } = (await response.json()) as { value: unknown };
      if (!response.ok) throw new Error(`${command}: ${JSON.stringify(value)}`);
      return value;
    };
    const browserOptions = { binary: browser, args: ["--automation"] };
    const capabilities = { alwaysMatch: { "webkitgtk:browserOptions": browserOptions } };
    await expect(async () => {
      const { sessionId } = (await send("NewSession", { capabilities })) as { sessionId: string };
      session += `/${sessionId}`;
    }).toPass();
    return new DrivenPage(send, [service, screen]);
  }

  static async openFirefox(program: string, profile: string): Promise<DrivenPage> {
    const port = await findFreePort();
    mkdirSync(profile);
    writeFileSync(`${profile}/user.js`, `user_pref("marionette.port", ${port});`);
    const args = ["--headless", "--marionette", "--no-remote", "--profile", profile];
    const browser = spawn(program, args, { detached: true, stdio: "ignore" });
    let socket!: Socket;
    await expect(async () => {
      socket = connect(port, "127.0.0.1");
      await once(socket, "connect");
    }).toPass();
    await readMessage(socket);
    const send: Send = async (command, body) => {
      const message = JSON.stringify([0, 0, `WebDriver:${command}`, body]);
      socket.write(`${Buffer.byteLength(message)}:${message}`);
      const [, , error, answer] = (await readMessage(socket)) as [
        0,
        0,
        unknown,
        { value: unknown },
      ];
      if (error) throw new Error(`${command}: ${JSON.stringify(error)}`);
      return answer.value;
    };
    await expect(() => send("NewSession", {})).toPass();
    return new DrivenPage(send, [browser]);
  }

  /** Ends the programs with all that they have started; a driver's own end of a session can hang. */
  close(): void {
    for (const { pid } of this.processes) process.kill(-pid!, "SIGKILL");
  }

  /** Runs the function in the page. */
  run<Args extends readonly unknown[], Result>(
    script: (...args: Args) => Result,
    ...args: Args
  ): Promise<Result> {
    const body = { script: `return (${script})(...arguments)`, args };
    return this.send("ExecuteScript", body) as Promise<Result>;
  }

  async goTo(url: string): Promise<void> {
    await this.send("Navigate", { url });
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
    use: (id: string) => Promise<unknown>,
  ): Promise<void> {
    await expect(async () => {
      const control = await this.find(name, selector);
      expect(control, name).toBeTruthy();
      await use(control![ELEMENT]);
    }).toPass();
  }

  press(name: string): Promise<void> {
    const selector = "button, [role=button], input";
    return this.withControl(name, selector, (id) => this.send("ElementClick", { id }));
  }

  fill(label: string, text: string): Promise<void> {
    return this.withControl(label, "input", async (id) => {
      await this.send("ElementClear", { id });
      await this.send("ElementSendKeys", { id, text });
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
      await this.send("ElementSendKeys", { id: input![ELEMENT], text: file });
    }).toPass();
  }
}
