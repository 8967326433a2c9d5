import { test as base } from "@playwright/test";

/** A test whose failure also tells what the page wrote to the console. */
export const test = base.extend<{ consoleLines: string[] }>({
  consoleLines: [
    async ({ page }, use, info) => {
      const lines: string[] = [];
      page.on("console", (message) => lines.push(`${message.type()}: ${message.text()}`));
      page.on("pageerror", (error) => lines.push(`uncaught: ${error.stack ?? error}`));
      await use(lines);
      if (info.status !== info.expectedStatus) {
        await info.attach("console", { body: lines.join("\n"), contentType: "text/plain" });
      }
    },
    { auto: true },
  ],
});

export { expect } from "@playwright/test";
