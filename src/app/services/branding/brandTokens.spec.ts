import { expect, it } from "vitest";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import "../../styles/application.css";
import "./brandTokens";

it.each([
  ["#1f6f5c", ["#1f6f5c", "#fff", "#24302c"]],
  ["#ffe08a", ["#ffe08a", "#24302c", "#24302c"]],
  ["", ["#1f6f5c", "#fff", "#24302c"]],
])("shows the retailer's colours, and readable words on them: %s", (accent, expected) => {
  document.documentElement.removeAttribute("style");
  const branding: Readonly<Record<string, string>> = {
    "primary-color": accent,
    "body-font-color": "#24302c",
  };
  const getBrandingValue = ([, key]: readonly string[], standard: string) =>
    branding[key!] || standard;
  startOlderFramework({ vrxApp: { getBrandingValue } });
  const styles = getComputedStyle(document.documentElement);
  const shown = ["--accent", "--on-accent", "--ink"].map((token) => styles.getPropertyValue(token));
  expect(shown).toEqual(expected);
});
