/*
 * Checks the text that a `Breakpoint` makes and the layouts that the service reports as a real
 * browser window is resized.
 */
import { TestBed } from "@angular/core/testing";
import { expect, it, onTestFinished } from "vitest";
import { page } from "vitest/browser";
import { Breakpoint } from "./Breakpoint";
import { BreakpointObserverService } from "./BreakpointObserverService";

it("writes a query of the fields that are set", () => {
  // `minWidth` is left out because 0 is falsy, and the parts follow the order in `toString`, not
  // that of the fields here.
  const query = new Breakpoint({ maxWidth: 600, minWidth: 0, minHeight: "40em", type: "screen" });
  expect(`${query}`).toBe("screen and (max-width: 600px) and (min-height: 40em)");
});

it("reports each layout once as the window changes", async () => {
  const size = [innerWidth, innerHeight] as const;
  onTestFinished(() => page.viewport(...size));
  await page.viewport(800, 1280);
  const modes: string[] = [];
  TestBed.inject(BreakpointObserverService).responsiveMode$.subscribe((mode) => modes.push(mode));
  // Exactly the least width and height that count as desktop.
  await page.viewport(768, 425);
  await expect.poll(() => modes).toEqual(["portrait", "desktop"]);
  await page.viewport(1024, 400);
  await expect.poll(() => modes).toEqual(["portrait", "desktop", "landscape"]);
});
