import type { Page } from "@playwright/test";
import axe from "axe-core";

/**
 * What axe-core holds against the screen under the WCAG rules, one line a finding:
 * `expect(await findAccessibilityFaults(page)).toEqual([])`.
 */
export async function findAccessibilityFaults(page: Page, selector = "body"): Promise<string[]> {
  await page.evaluate(axe.source);
  // Colours are judged as they are once everything has faded in, and nothing may begin to fade meanwhile.
  await page.emulateMedia({ reducedMotion: "reduce" });
  const faults = await page.evaluate(async (context) => {
    await jQuery(":animated").promise();
    const ending = document
      .getAnimations()
      .filter(({ effect }) => Number.isFinite(effect?.getComputedTiming().endTime));
    await Promise.allSettled(ending.map(({ finished }) => finished));
    const runOnly = ["wcag2a", "wcag2aa", "wcag21a", "wcag21aa", "wcag22aa"];
    const { violations } = await Reflect.get(window, "axe").run(context, { runOnly });
    return (violations as axe.Result[]).flatMap(({ id, nodes }) =>
      nodes.map(({ target, failureSummary }) => `${id} at ${target}: ${failureSummary}`),
    );
  }, selector);
  await page.emulateMedia({ reducedMotion: null });
  return faults;
}
