import type { Page } from "@playwright/test";
import axe from "axe-core";

/**
 * What axe-core holds against the screen under the WCAG rules, one line a finding:
 * `expect(await findAccessibilityFaults(page)).toEqual([])`.
 */
export async function findAccessibilityFaults(page: Page, selector = "body"): Promise<string[]> {
  if (!(await page.evaluate(() => "axe" in window))) await page.evaluate(axe.source);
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

/** Controls that no scrolling brings into the window, or that something else lies on, with what that is. */
export function findBuriedControls(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const nameOf = (element: Element) =>
      element.ariaLabel || element.getAttribute("title") || element.textContent?.trim() || "";
    const canScroll = (element: Element) =>
      [document.documentElement, document.body].includes(element as HTMLElement) ||
      /auto|scroll/.test(getComputedStyle(element).overflow);
    // A script scrolls them, too, but no customer does.
    const fixed = [...document.querySelectorAll("*")].filter((element) => !canScroll(element));
    return [...document.querySelectorAll<HTMLElement>("button, a[href], input, select")]
      .filter((control) => {
        const { width, height } = control.getBoundingClientRect();
        const isUsed = !control.closest("[inert], [aria-hidden=true], :disabled");
        return (
          isUsed && control.checkVisibility({ visibilityProperty: true }) && width * height > 4
        );
      })
      .flatMap((control) => {
        control.scrollIntoView({ block: "center", inline: "center", behavior: "instant" });
        for (const element of fixed)
          if (element.scrollTop || element.scrollLeft) element.scrollTo(0, 0);
        const { x, y, width, height } = control.getBoundingClientRect();
        const hit = document.elementFromPoint(x + width / 2, y + height / 2);
        const isReached = hit && (control.contains(hit) || hit.contains(control));
        return isReached ? [] : `${nameOf(control)}: ${hit ? nameOf(hit).slice(0, 40) : "outside"}`;
      });
  });
}
