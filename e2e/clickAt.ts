import type { Page } from "@playwright/test";

interface Place {
  readonly x: number;
  readonly y: number;
}

/**
 * Clicks at a time of day in milliseconds, by which the page tells a double click. Between two clicks of its own, a
 * test on a busy machine takes longer than any customer.
 */
export async function clickAt(
  page: Page,
  { x, y }: Place,
  time: number,
  clickCount: number,
): Promise<void> {
  const input = await page.context().newCDPSession(page);
  for (const [type, timestamp] of [
    ["mousePressed", time / 1000],
    ["mouseReleased", (time + 50) / 1000],
  ] as const) {
    const event = { type, x, y, timestamp, button: "left", clickCount } as const;
    await input.send("Input.dispatchMouseEvent", event);
  }
  await input.detach();
}
