/*
 * Opens each listed layer of the gallery with the space key and expects the accessibility check to
 * return nothing. A row gives a name for the title, the opener's selector, and one that matches
 * once the layer is open.
 */
import { TestBed } from "@angular/core/testing";
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { findAccessibilityFaults } from "@/zirca-ui/testing/accessibility";
import { BrandingService } from "./branding/BrandingService";
import { find, render, settle } from "./testing/driver";
import { Gallery } from "./testing/Gallery";

it.each([
  ["a popover", "#hint", ".ui-popover"],
  ["a menu", "#menu", "[role=menu]"],
  ["a bottom sheet", "#sheet", "[role=menu]"],
  ["a dropdown", "#dropdown .trigger", "[role=listbox]"],
  ["a full-screen list", "#list .trigger", "[role=listbox]"],
  ["a toast", "#toast", "ui-toast-container"],
  ["a text's field", "h2 span", "h2 input"],
  ["the selection bar", "ui-selection-indicator", "ui-modal-bar.open"],
])("opens %s by the keyboard, and axe-core finds nothing", async (_, opener, opened) => {
  TestBed.inject(BrandingService).addBranding({ uiPrimaryColor: "#1f6f5c" });
  render(Gallery);
  // The key press goes to the focused element, so an opener that can't take focus makes the poll
  // below fail.
  find(opener).focus();
  await userEvent.keyboard(" ");
  await expect.poll(() => document.querySelector(opened)).not.toBeNull();
  await settle();
  expect(await findAccessibilityFaults()).toEqual([]);
});
