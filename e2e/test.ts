import { setTimeout } from "node:timers/promises";
import { type BrowserContext, test as base, expect, type Page } from "@playwright/test";
import type { PreferencesFile } from "../src/app/vrx/preferences/PreferencesFile";

interface Fixtures {
  /** What the customer has answered before; with null the start page asks. */
  readonly cookieConsent: "YES" | "NO" | null;
  readonly consoleLines: string[];
  /**
   * An error that the page doesn't catch, a message without a text and a picture that doesn't exist fail
   * the test, unless they match a pattern that it has added.
   */
  readonly expectedErrors: RegExp[];
}

/** A test whose failure also tells what the page wrote to the console. */
export const test = base.extend<Fixtures>({
  cookieConsent: ["NO", { option: true }],
  context: async ({ context, cookieConsent }, use) => {
    await context.addInitScript((choice) => {
      if (!location.protocol.startsWith("http")) return;
      if (choice) localStorage["COOKIECONSENT"] ??= choice;
      // A press that lasts, or moves late, on a busy machine is still a tap or the start of a drag.
      for (const limit of ["tapTimeout", "holdTimeout"])
        localStorage[`nuvel.config:nuvel.ui.${limit}`] = "60000";
    }, cookieConsent);
    await context.addInitScript(watchForRawKeys);
    await context.addInitScript(keepNotices);
    if (process.env["SLOW"]) await slowDown(context);
    await use(context);
  },
  consoleLines: [
    async ({ page }, use, info) => {
      const lines: string[] = [];
      page.on("console", (message) => lines.push(`${message.type()}: ${message.text()}`));
      page.on("pageerror", (error) => lines.push(`uncaught: ${error.stack || error}`));
      page.on("response", (response) => {
        const { origin, pathname } = new URL(response.url());
        const isOwn = origin === info.project.use.baseURL?.replace(/\/$/, "");
        if (isOwn && response.status() === 404 && /^(\/as\/[^/]+)?\/images\//.test(pathname)) {
          lines.push(`error: missing picture ${pathname}`);
        }
      });
      await use(lines);
      if (info.status !== info.expectedStatus) {
        await info.attach("console", { body: lines.join("\n"), contentType: "text/plain" });
      }
    },
    { auto: true },
  ],
  expectedErrors: [
    async ({ consoleLines }, use) => {
      const patterns: RegExp[] = [];
      await use(patterns);
      const unexpected = consoleLines.filter(
        (line) =>
          /^(uncaught: |error: missing )/.test(line) &&
          !patterns.some((pattern) => pattern.test(line)),
      );
      expect(unexpected, "uncaught errors, and missing texts and pictures").toEqual([]);
    },
    { auto: true },
  ],
});

/** Dialogs leave late, and answers come in any order. A test that fails once in a hundred runs fails here soon. */
async function slowDown(context: BrowserContext): Promise<void> {
  context.once("page", async (page) => {
    const session = await context.newCDPSession(page);
    await session.send("Animation.enable");
    await session.send("Animation.setPlaybackRate", { playbackRate: 0.15 });
  });
  await context.route("**/*", async (route) => {
    await setTimeout(600 * Math.random() ** 3);
    await route.fallback();
  });
}

/** Runs in the page, where a key without a text shows between question marks. */
function watchForRawKeys(): void {
  const check = (text: string | null) => {
    const key = text?.match(/\?{3}\S+\?{3}/);
    if (key) console.error(`missing text ${key}`);
  };
  new MutationObserver((records) => {
    for (const { target, attributeName, addedNodes, type } of records) {
      if (attributeName) check((target as Element).getAttribute(attributeName));
      if (type === "characterData") check(target.textContent);
      for (const node of addedNodes)
        check(node instanceof Element ? node.outerHTML : node.textContent);
    }
  }).observe(document, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ["title", "aria-label", "placeholder", "alt"],
  });
}

/** Runs in the page, whose notices leave by themselves, on a busy machine before the test looks for them. */
function keepNotices(): void {
  const kept = new WeakSet<Element>();
  const notices: string[] = [];
  Object.assign(window, { notices });
  new MutationObserver(() => {
    for (const notice of document.querySelectorAll(".nuvel-ui-toast, ui-toast-container")) {
      if (kept.has(notice) || !notice.textContent || !notice.checkVisibility()) continue;
      kept.add(notice);
      notices.push(notice.textContent.replace(/\s+/g, " "));
    }
  }).observe(document, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ["class", "style"],
  });
}

/** The page has shown such a notice, since the last one that a test has asked for with this text. */
export async function expectNotice(page: Page, text: string): Promise<void> {
  const takeNotice = () =>
    page.evaluate((text) => {
      const notices: string[] = Reflect.get(window, "notices");
      const index = notices.findIndex((notice) => notice.includes(text));
      return index < 0 ? notices.join("\n") : notices.splice(index, 1)[0];
    }, text);
  // What it tells of may be an upload.
  await expect.poll(takeNotice, { timeout: 120_000 }).toContain(text);
}

type Changes = { readonly [Key in keyof PreferencesFile]?: Partial<PreferencesFile[Key]> };

/** Gives the page other preferences. Records are merged into the server's; everything else replaces them. */
export async function changePreferences(page: Page, changes: Changes): Promise<void> {
  await page.route("**/vrx-preferences.json", async (route) => {
    const file = await (await route.fetch()).json();
    await route.fulfill({ json: merge(file, changes) });
  });
}

function merge(base: unknown, changes: unknown): unknown {
  if (!isRecord(base) || !isRecord(changes)) return changes;
  const merged = Object.entries(changes).map(([key, value]) => [key, merge(base[key], value)]);
  return { ...base, ...Object.fromEntries(merged) };
}

function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

export { expect };
