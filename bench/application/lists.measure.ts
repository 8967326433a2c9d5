/*
 * Follows 500 photos from the file chooser to prints and prints how smoothly the page copes. It
 * times the first thumbnail, the frames while the photo list and then the print list scroll, and
 * the long tasks when all quantities change at once. Each stage works on what the one before it
 * left on the screen, so their order matters.
 */
import { readdirSync } from "node:fs";
import { join } from "node:path";
import type { Locator } from "@playwright/test";
import { expect, test } from "../../e2e/customer";
import { paintPhotos } from "../../e2e/photos";
import { PrintsScreen } from "../../e2e/printsScreen";

const COUNT = 500;
/** Pixels a frame. */
const SCROLL_STEP = 40;

/** Scrolls the list that holds the entry for three seconds, and tells the times between its frames. */
async function describeScrolling(entry: Locator): Promise<string> {
  // The function runs in the page and cannot see this module's constants, so the step is passed
  // in.
  const times = await entry.evaluate(async (element, step) => {
    let list = element.parentElement!;
    // Climbs to the nearest ancestor whose content is at least twice as high as its visible part.
    // A list too short for that is passed over.
    while (list.scrollHeight < 2 * list.clientHeight) list = list.parentElement!;
    const frames = [await new Promise(requestAnimationFrame)];
    while (frames.at(-1)! - frames[0] < 3000) {
      list.scrollTop += step;
      frames.push(await new Promise(requestAnimationFrame));
    }
    // An element that cannot scroll keeps its position at 0, and its frames would look perfectly
    // smooth.
    if (list.scrollTop === 0) throw new Error("The list has not scrolled");
    // Frames at 0, 16 and 33 give the gaps 16 and 17: the slice shifts the times by one, so index
    // points at the frame before.
    return frames.slice(1).map((time, index) => time - frames[index]);
  }, SCROLL_STEP);
  times.sort((a, b) => a - b);
  // With 180 gaps, a share of 0.5 takes index 89 of the sorted times.
  const at = (share: number) => times[Math.floor(share * (times.length - 1))].toFixed(0);
  return `a frame every ${at(0.5)} ms, 95 % within ${at(0.95)} ms`;
}

test(`${COUNT} photos become prints`, async ({ page, customer }) => {
  const screen = new PrintsScreen(customer);
  await customer.enter();
  await screen.open("prints");
  const folder = process.env.PHOTOS;
  const files = folder
    ? readdirSync(folder).map((name) => join(folder, name))
    : await paintPhotos(page, COUNT);
  // A folder named by PHOTOS must hold exactly 500 entries, since the labels and totals below
  // depend on it.
  expect(files, "the folder's photos").toHaveLength(COUNT);

  const [chooser] = await Promise.all([
    page.waitForEvent("filechooser"),
    customer.press("Ajouter des photos"),
  ]);
  // Not awaited here: the listener has to be waiting when setFiles triggers the change event.
  const firstThumbnail = page.evaluate(async () => {
    const { timeStamp } = await new Promise<Event>((resolve) =>
      addEventListener("change", resolve, { capture: true, once: true }),
    );
    const entry = "picture-list [role=option]";
    // A thumbnail counts once an inline style with a url appears on an entry or inside it.
    while (!document.querySelector(`${entry}[style*="url("], ${entry} [style*="url("]`)) {
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - timeStamp;
  });
  await chooser.setFiles(files);
  console.log(`First thumbnail after ${(await firstThumbnail).toFixed(0)} ms`);
  await expect(customer.button(`Tout ajouter (${COUNT})`)).toBeVisible();
  const photo = page.locator("picture-list").getByRole("option").first();
  console.log(`Scrolling the photos: ${await describeScrolling(photo)}`);

  await customer.press(`Tout ajouter (${COUNT})`);
  await screen.chooseFormat("10 × 15", "Brillant");
  await expect(screen.totals).toContainText(String(COUNT));
  console.log(`Scrolling the prints: ${await describeScrolling(screen.prints.first())}`);

  await screen.selectAll();
  // Keeps the array in the page, where the observer goes on filling it until jsonValue reads it.
  const tasks = await page.evaluateHandle(() => {
    const durations: number[] = [];
    new PerformanceObserver((list) => {
      durations.push(...list.getEntries().map(({ duration }) => duration));
    }).observe({ type: "longtask" });
    return durations;
  });
  await screen.addCopies(3);
  // 500 prints of one copy plus three more each make 2000; \s also matches the non-breaking spaces
  // that French puts between thousands.
  await expect(screen.totals).toContainText(/2\s?000/);
  console.log(`Changing all quantities, tasks over 50 ms: [${await tasks.jsonValue()}]`);
});
