import { Component, viewChild } from "@angular/core";
import { provideNoopAnimations } from "@angular/platform-browser/animations";
import { of } from "rxjs";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { addPicture, createPicture, createSheet } from "@/composer/testing/designs";
import { find, findAll } from "@/vrx-ui/testing/driver";
import { renderWidgets } from "../../shared/testing/widgets";
import { stub } from "../../testing/stub";
import { PrintQualityIndicator } from "./PrintQualityIndicator";
import { collectPictureQualityMetrics, describeBadQuality } from "./pictureQuality";

@Component({
  imports: [PrintQualityIndicator],
  template: `<print-quality-indicator [cartItem]="item" />`,
})
class Screen {
  readonly indicator = viewChild.required(PrintQualityIndicator);
  readonly page = createSheet();
  readonly item = stub<CompositionCartItem>({
    observeCompositionContent: () => this.page.getComposition().observeContent(),
    observePrintResolution: () => of(10),
  });
}

const show = () => renderWidgets(Screen, { providers: [provideNoopAnimations()] });

beforeEach(() => sessionStorage.clear());

it.each([
  ["one picture", [[118.17, 78.72]], false, /Cette photo .* 1181x787/],
  [
    "the largest of several",
    [
      [80, 60],
      [100, 50],
      [70, 70],
    ],
    false,
    /Plusieurs .* 1000x500/,
  ],
  [
    "the first of equal ones",
    [
      [80, 60],
      [60, 80],
    ],
    false,
    /800x600/,
  ],
  [
    "a zoomed picture among several",
    [
      [80, 60],
      [100, 50],
    ],
    true,
    /Réduisez le zoom/,
  ],
])("explains %s", (_, sizes, isZoomed, expected) => {
  const { page } = show().screen;
  const elements = sizes.map(([width, height]) =>
    addPicture(page, [100, 50, width, height], createPicture(600, 400)),
  );
  if (isZoomed) elements[0].setCropZoom(50);
  expect(describeBadQuality(collectPictureQualityMetrics(page, 10))).toMatch(expected);
});

it("comes and goes with a small picture, and explains itself unasked only once", async () => {
  const { page, indicator } = show().screen;
  const isExplaining = () => findAll(".explanation").length > 0;
  const element = addPicture(page, [100, 50, 100, 50], createPicture(600, 400));
  await expect.poll(isExplaining).toBe(true);
  expect(find("print-quality-indicator button").textContent).toContain("Photo trop petite");

  element.setPicture(createPicture());
  await expect.poll(() => findAll("print-quality-indicator button")).toEqual([]);
  await expect.poll(isExplaining).toBe(false);

  element.setPicture(createPicture(600, 400));
  await expect.poll(() => findAll("print-quality-indicator button").length).toBe(1);
  await indicator().openOverlay();
  expect(indicator().overlayTrigger?.overlay?.open).toBe(false);
});

it("checks the pictures once a drag has come to rest", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { page } = show().screen;
  const element = addPicture(page, [100, 50, 100, 50], createPicture(600, 400));
  await vi.advanceTimersByTimeAsync(1000);
  const check = vi.spyOn(element, "getPrintQuality");
  for (let x = 1; x <= 30; x++) {
    element.setX(100 + x);
    await vi.advanceTimersByTimeAsync(16);
  }
  expect(check).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(check).toHaveBeenCalledOnce();
});
