/*
 * Measures how long saving a book full of photos takes on a line of 10 and of 100 Mbit/s, compared
 * with sending the same files one by one. The photos are chosen and the book is laid out at full
 * speed; the line is slowed just before the save. The bare upload follows on the same slowed line,
 * so the printed ratio shows what the application adds or gains.
 */
import { writeFileSync } from "node:fs";
import type { Page } from "@playwright/test";
import { expect, test } from "../../e2e/customer";
import { SimpleBook } from "../../e2e/simpleBook";
import { getPhotos } from "./photos";

/**
 * The environment can change the number; unset, it is 200.
 */
const COUNT = Number(process.env.COUNT ?? 200);
/** Bits a second, as lines are sold. */
const SPEEDS = [10e6, 100e6];
const LATENCY = 20;

/** Seconds in which the files go up one after another, with nothing done to them. */
async function sendBare(page: Page, files: readonly string[]): Promise<number> {
  // An input that is never attached to the document, used only to hand the files to the page.
  const input = await page.evaluateHandle(() => {
    const element = document.createElement("input");
    return Object.assign(element, { type: "file", multiple: true });
  });
  await input.setInputFiles(files);
  // The element itself is the argument, and its files are taken from it.
  return input.evaluate(async ({ files: photos }) => {
    const start = performance.now();
    // Strictly one after another: each photo waits for its own registration and for the answer to
    // the photo before.
    for (const photo of photos!) {
      const registration = await qem.io.Upload.register();
      const form = new FormData();
      form.append("uploadToken", registration.getToken());
      form.append("checksum", "NOCHECK");
      form.append("file", photo);
      const url = registration.getUploadUrl() || qem.getAbsoluteUrl("qem/upload");
      // Reading the body makes the time include the server's whole answer.
      await (await fetch(url, { method: "POST", body: form })).text();
    }
    return (performance.now() - start) / 1000;
  });
}

for (const speed of SPEEDS) {
  test(`a book of ${COUNT} photos is saved at ${speed / 1e6} Mbit/s`, async ({
    page,
    customer,
  }) => {
    // Replaces the ten minutes of the configuration, as the wait for the saved message alone may
    // last 50 minutes.
    test.setTimeout(3_600_000);
    const book = new SimpleBook(customer);
    await book.skipTutorial();
    await customer.enter();
    // This book has room for all of them.
    await customer.goTo("/simpleBook;productId=1017");
    // Playwright takes many megabytes only as files.
    const files = (await getPhotos(page, COUNT)).map(({ name, buffer }) => {
      // The name must differ for each photo, or one file would overwrite another; getPhotos puts
      // the lap in front for that.
      const file = test.info().outputPath(name);
      writeFileSync(file, buffer);
      return file;
    });
    const [chooser] = await Promise.all([
      page.waitForEvent("filechooser"),
      customer.press("Choisir mes photos"),
    ]);
    await chooser.setFiles(files);
    // An array also fixes the number of elements: 199 labels for 200 photos.
    await expect(book.photoCounts).toHaveText(Array(COUNT - 1).fill("1×"), { timeout: 600_000 });
    await customer.press("Personnaliser le livre");
    await book.waitForOverview();
    await customer.press("Enregistrer ou ouvrir un projet");
    await page.getByText("Enregistrer sous…", { exact: true }).click();
    await page.getByLabel("Nom du projet").fill("Livre");

    const browser = await page.context().newCDPSession(page);
    await browser.send("Network.enable");
    // The protocol counts bytes, so 10 Mbit/s becomes 1.25 million a second.
    await browser.send("Network.emulateNetworkConditions", {
      offline: false,
      latency: LATENCY,
      downloadThroughput: -1,
      uploadThroughput: speed / 8,
    });
    await customer.answer("Enregistrer");
    await customer.logIn();
    // Starts when logIn has returned, so the log-in itself is not counted.
    const start = performance.now();
    await expect(page.getByText(/est enregistré/)).toBeVisible({ timeout: 3_000_000 });
    const seconds = (performance.now() - start) / 1000;
    const bare = await sendBare(page, files);
    console.log(
      `${COUNT} photos at ${speed / 1e6} Mbit/s: ${seconds.toFixed(0)} s,`,
      `their bare files ${bare.toFixed(0)} s, ratio ${(seconds / bare).toFixed(2)} (aim 1.2 at 10)`,
    );
  });
}
