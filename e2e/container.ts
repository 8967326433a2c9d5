import type { Page } from "@playwright/test";
import type {} from "../src/containers/installContainer";
import type { ContainerKind } from "../src/containers/records";
import { changePreferences } from "./test";

type Changes = Parameters<typeof changePreferences>[1];

/**
 * Starts the application on a new device of the stand-in container, up to the end of start-up. Its operator is
 * one of its own, so that `publishChange` concerns no other test.
 */
export async function openInContainer(page: Page, kind: ContainerKind, changes: Changes = {}) {
  const id = String(Math.floor(Math.random() * 1e9));
  await changePreferences(page, { operator: { id }, ...changes });
  if (kind === "phone") {
    // Without Wi-Fi the first download waits for the customer.
    await page.addInitScript(() =>
      addEventListener("DOMContentLoaded", () => window.standInDevice?.network.setConnection("4g")),
    );
  }
  await page.goto(`/as/${kind}/`);
  await page.waitForFunction("vrxApp.initialized");
  return { publishChange: () => page.request.post(`/test/changes/${id}`) };
}

/** What the application has asked of the container without leaving another trace. */
export function getCalls(page: Page): Promise<unknown[][]> {
  return page.evaluate(() => window.standInDevice.calls);
}
