import { expect, it } from "vitest";
import "../../styles/application.css";
import { createApp } from "../../testing/application";
import { applyBrandTokens } from "./brandTokens";

it.each([
  ["#1f6f5c", ["#1f6f5c", "#fff", "#24302c"]],
  ["#ffe08a", ["#ffe08a", "#24302c", "#24302c"]],
  ["rgb(255 224 138)", ["rgb(255 224 138)", "#24302c", "#24302c"]],
  ["oklch(88% 0.12 95)", ["oklch(88% 0.12 95)", "#24302c", "#24302c"]],
  ["", ["#1f6f5c", "#fff", "#24302c"]],
])("shows the retailer's colours, and readable words on them: %s", (accent, expected) => {
  document.documentElement.removeAttribute("style");
  const colors = { "primary-color": accent };
  applyBrandTokens(createApp({ branding: { colors, body: { "body-font-color": "#24302c" } } }));
  const styles = getComputedStyle(document.documentElement);
  const shown = ["--accent", "--on-accent", "--ink"].map((token) => styles.getPropertyValue(token));
  expect(shown).toEqual(expected);
});
