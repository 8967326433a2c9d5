/*
 * Times in the browser how soon a saved photo book shows its first spread after the click on
 * "Ouvrir", and how much script a page turn costs, for books of 24 and 48 pages. Each test saves
 * one book, then opens it five times with an emptied cache on a slowed network, and compares that
 * with loading the first photo alone. Turning is timed last, in the editor that the final opening
 * left on the page. The figures are printed and not asserted, so a slow result does not fail a
 * test.
 */
import type { CDPSession, Page } from "@playwright/test";
import { type Customer, expect, test } from "../../e2e/customer";
import { getPhotos } from "./photos";

/**
 * Odd, so that the openings have a true middle value. timeTurning records two turns a round, ten
 * in all.
 */
const ROUNDS = 5;
/** An ordinary mobile connection: milliseconds, and bytes a second. */
const NETWORK = { offline: false, latency: 50, downloadThroughput: 1.25e6, uploadThroughput: -1 };
/** Milliseconds in which a customer looks at a project's details before opening it. */
const READING_TIME = 1000;
/**
 * Has no g flag, so test keeps no position between calls and the expression can be shared.
 */
const PHOTO_URL = /\/qem\/picture\//;

/**
 * Sorts a copy, so the caller's order stays. Five values give index 2, the middle; ten give index
 * 5, the upper of the two middle ones.
 */
const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[values.length >> 1];
/**
 * A dialog that is fading out is still in the document and would match too, hence the exclusion.
 * Of several open ones, the last in the document is taken.
 */
const dialog = (page: Page) => page.locator(".ngdialog:not(.ngdialog-closing)").last();

/** Milliseconds for which the page's main thread has computed. Unlike the clock, it ignores a busy machine. */
async function getThreadTime(browser: CDPSession): Promise<number> {
  // Needs Performance.enable to have been sent on this session. The metric comes in seconds.
  const { metrics } = await browser.send("Performance.getMetrics");
  return 1000 * metrics.find(({ name }) => name === "ThreadTime")!.value;
}

/**
 * Takes one photo more than there are pages, 25 for 24, as the cover shows one too. The log-in
 * comes after the save button, so the message that ends this method appears only once both are
 * done.
 */
async function saveBook(customer: Customer, pageCount: number): Promise<void> {
  const { page } = customer;
  await customer.enter();
  await customer.goTo("/simpleBook;productId=1003");
  const photos = await getPhotos(page, pageCount + 1);
  await customer.pickPhotos(() => customer.press("Choisir mes photos"), photos);
  await customer.press("Enregistrer ou ouvrir un projet");
  await page.getByText("Enregistrer sous…", { exact: true }).click();
  await page.getByLabel("Nom du projet").fill("Livre");
  await dialog(page).getByRole("button", { name: "Enregistrer", exact: true }).click();
  await customer.logIn();
  await expect(page.getByText(/est enregistré/)).toBeVisible({ timeout: 400_000 });
}

/** A fresh page that has the editor's code but none of the photos, and lists the book. */
async function prepareOpening(customer: Customer): Promise<void> {
  const { page } = customer;
  // Leaving the application drops what its page held in memory, which clearing the browser's cache
  // does not do.
  await page.goto("about:blank");
  await customer.enter();
  await customer.goTo("/simpleBook/editor;productId=1003");
  // An image in the empty editor proves that the editor's code has arrived and run, so its loading
  // does not count in the opening.
  await expect(page.locator(".viewListItem img").first()).toBeVisible();
  await customer.goTo("/project/list");
  // The locator must match exactly one entry, so the customer may own only this one project.
  await expect(page.locator('[test-role="project-list list-item"]')).toBeVisible();
}

/**
 * Milliseconds from the click on "Ouvrir" to the frame that shows the first spread, and what was fetched since
 * the project's details were asked for.
 */
async function timeOpening(page: Page) {
  // Leaves only entries that begin after this point for the table of requests.
  await page.evaluate(() => performance.clearResourceTimings());
  await page.locator('[test-role="project-list list-item"]').click();
  const button = dialog(page).getByRole("button", { name: "Ouvrir", exact: true });
  await expect(button).toBeVisible();
  await page.waitForTimeout(READING_TIME);
  // Click and clock run inside the page, so the messages between Playwright and the browser do not
  // count.
  return button.evaluate(async (open: HTMLElement) => {
    // A missing image means not shown yet, while a missing loading screen counts as hidden.
    const isShown = () =>
      document.querySelector(".viewListItem")?.querySelector("img")?.complete &&
      !document.querySelector("#loading-screen")?.checkVisibility();
    const start = performance.now();
    open.click();
    // Waits for a frame before each check, the first included, so the result is rounded up to a
    // frame.
    do await new Promise(requestAnimationFrame);
    while (!isShown());
    const time = performance.now() - start;
    // Times are relative to the click, so a request sent during the reading time has a negative
    // start.
    const requests = performance.getEntriesByType("resource").map((entry) => ({
      url: entry.name,
      start: Math.round(entry.startTime - start),
      duration: Math.round(entry.duration),
    }));
    return { time, requests };
  });
}

function timeBareLoading(page: Page, url: string): Promise<number> {
  return page.evaluate(async (address) => {
    const start = performance.now();
    // Without no-store the photo that the editor has just fetched could come from the cache.
    // Decoding it is included, since the spread needs that as well.
    const response = await fetch(address, { cache: "no-store" });
    (await createImageBitmap(await response.blob())).close();
    return performance.now() - start;
  }, url);
}

/** For each turn between two spreads that were seen: its milliseconds of script. The fade follows. */
async function timeTurning(page: Page) {
  // Starts at the third entry, which leaves spreads to turn to in both directions.
  await page.locator(".viewListItem").nth(2).click();
  const turn = (way: string) =>
    page.locator(`.turn.${way}`).evaluate(async (button: HTMLElement) => {
      await new Promise(requestAnimationFrame);
      const start = performance.now();
      button.click();
      // Covers just the handlers that run synchronously within the click, not work that they
      // schedule.
      const time = performance.now() - start;
      // Until the spreads have faded.
      await new Promise((resolve) => setTimeout(resolve, 1200));
      return time;
    });
  // Shows both spreads before the listener is added, so each photo request counted below is a
  // repeated one.
  for (const way of ["forward", "back", "forward", "back"]) await turn(way);
  let requests = 0;
  page.on("request", (request) => PHOTO_URL.test(request.url()) && requests++);
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round++)
    times.push(await turn("forward"), await turn("back"));
  return { time: median(times), requests };
}

for (const pageCount of [24, 48]) {
  test(`a saved book of ${pageCount} pages`, async ({ page, customer }) => {
    await saveBook(customer, pageCount);
    const browser = await page.context().newCDPSession(page);
    await browser.send("Network.enable");
    await browser.send("Performance.enable");

    const openings: number[] = [];
    const bare: number[] = [];
    const computing: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      // Must precede prepareOpening, which fills the cache with the editor's code again.
      await browser.send("Network.clearBrowserCache");
      await prepareOpening(customer);
      // Set after the preparation, which would otherwise be slowed as well.
      await browser.send("Network.emulateNetworkConditions", NETWORK);
      // Taken before the details open, so the computing during the reading time is included.
      const before = await getThreadTime(browser);
      const { time, requests } = await timeOpening(page);
      computing.push((await getThreadTime(browser)) - before);
      if (round === ROUNDS - 1) console.table(requests);
      // Waits for the remaining photos, which would share the bandwidth with the bare loading.
      await expect(page.locator("view-preview .placeholder")).toHaveCount(0);
      // The first spread is the cover, with one photo.
      bare.push(await timeBareLoading(page, requests.find(({ url }) => PHOTO_URL.test(url))!.url));
      openings.push(time);
      // Lifts the limits for the next preparation and, after the last round, for the turning; -1
      // means no throttling.
      await browser.send("Network.emulateNetworkConditions", {
        ...NETWORK,
        latency: 0,
        downloadThroughput: -1,
      });
    }
    const turning = await timeTurning(page);

    const [opening, loading] = [median(openings), median(bare)];
    console.log(
      `${pageCount} pages: first spread ${opening.toFixed(0)} ms (${median(computing).toFixed(0)} of computing), its photo alone ${loading.toFixed(0)} ms,`,
      `ratio ${(opening / loading).toFixed(1)} (aim 1.5); turning ${turning.time.toFixed(1)} ms (aim 16.7),`,
      `${turning.requests} photos fetched again`,
    );
  });
}
