/*
 * Checks theme resolution and colour blending directly, then that a rendered button follows the
 * theme, and that the editor's animation leaves it as it was. The first tests create the service
 * by hand; the rendered ones take it from `TestBed`, so they change the same instance that the
 * widgets use.
 */
import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { describe, expect, it, onTestFinished, vi } from "vitest";
import { ButtonComponent } from "../button/ButtonComponent";
import { find, render } from "../testing/driver";
import { BrandingEditorComponent } from "./BrandingEditorComponent";
import { BrandingService } from "./BrandingService";
import { darkenColor, lightenColor } from "./colors";

describe("the theme", () => {
  it.each([
    ["", "", "base"],
    ["", "fr", "locale"],
    ["", "fr_FR", "base"],
    ["ios", "de", "platform"],
    ["ios", "fr", "both"],
  ])("on platform %j in locale %j takes the value of %s", (platform, locale, expected) => {
    const service = new BrandingService();
    service.addBranding({ key: "base", $locale: { fr: { key: "locale" } } });
    service.addBranding({
      $platform: { ios: { key: "platform", $locale: { fr: { key: "both" } } } },
    });
    // Adding another locale must leave the `fr` branch in place, so nested branches are merged and
    // not replaced.
    service.addBranding({ $locale: { it: { key: "other" } } });
    // Goes through the setters, each of which resolves the theme again if its value changed.
    Object.assign(service, { platform, locale });
    expect(service.branding.key).toBe(expected);
    expect(Object.keys(service.branding).join()).not.toContain("$");
  });

  it("keeps a default where the retailer has no value", () => {
    const service = new BrandingService();
    service.addBranding({ uiPrimaryColor: undefined, uiSecondaryColor: null });
    expect(service.branding).toMatchObject({
      uiPrimaryColor: "#89c63b",
      uiSecondaryColor: "#3fa6fa",
    });
  });
});

it("blends colours with white and black", () => {
  // For the red part, 57 + 0.9 * (255 - 57) = 235.2, which rounds to 235.
  expect(lightenColor("#397af2", 0.9)).toBe("rgb(235,242,254)");
  expect(darkenColor("#f7f7f7", 0.1)).toBe("rgb(222,222,222)");
  expect(darkenColor(undefined)).toBe("");
});

@Component({ imports: [ButtonComponent], template: "<button uiButton>Commander</button>" })
class Screen {}

it("restyles a widget for each theme until it is destroyed", () => {
  const { fixture } = render(Screen);
  const service = TestBed.inject(BrandingService);
  const button = find("button");
  service.addBranding({ uiCommonFontSize: "21px" });
  expect(getComputedStyle(button).fontSize).toBe("21px");
  // The class of the previous theme is gone, not just overridden.
  expect(button.classList).toHaveLength(1);

  const { className } = button;
  fixture.destroy();
  service.addBranding({ uiCommonFontSize: "9px" });
  expect(button.className).toBe(className);
});

it("restores the theme after the editor's animation, also when that is started twice", async () => {
  const { screen } = render(BrandingEditorComponent);
  const service = TestBed.inject(BrandingService);
  const before = service.branding;
  // Before the animation starts, so that its `setInterval` and `Date.now()` both follow the fake
  // clock.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  screen.animateToggleValueChange(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(service.branding.uiPrimaryColor).not.toBe(before.uiPrimaryColor);
  expect(service.branding.uiCommonFontSize).toBe("16px");
  // Starts no second run, as the first is still going; that ends at about 4200 ms, well within the
  // next 10 seconds.
  screen.animateToggleValueChange(true);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(service.branding).toEqual(before);
  expect(screen.animatingActive()).toBe(false);
});
