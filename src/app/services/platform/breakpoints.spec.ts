import { expect, it } from "vitest";
import { Breakpoint } from "@/vrx-ui/responsive/Breakpoint";
import { breakpoints, createMediaRule, observeMediaQuery } from "./breakpoints";

it.each([
  [
    breakpoints.mediumDeviceLandscape,
    "(orientation: landscape) and (min-width: 768px) and (min-height: 425px)",
  ],
  [
    new Breakpoint({ maxHeight: 9, minWidth: "40em", type: "screen" }),
    "screen and (min-width: 40em) and (max-height: 9px)",
  ],
  [new Breakpoint({ minWidth: 0, type: "print" }), "print"],
  [new Breakpoint({}), ""],
])("%s", (breakpoint, text) => {
  expect(String(breakpoint)).toBe(text);
});

it("writes a rule for any of several breakpoints", () => {
  const rule = createMediaRule(
    [breakpoints.smallWidth, breakpoints.smallHeight],
    ".bar",
    { paddingLeft: "4px", msTransform: "none" },
    { display: ["-webkit-flex", "flex"], flexGrow: 1 },
  );
  expect(rule.replace(/\n/g, "")).toBe(
    "@media (max-width: 767px), (max-height: 424px) {.bar {" +
      "padding-left: 4px;-ms-transform: none;display: -webkit-flex;display: flex;flex-grow: 1;}}",
  );
});

it("follows the window", async () => {
  const frame = document.createElement("iframe");
  document.body.append(frame);
  const seen: boolean[] = [];
  const { matchMedia } = window;
  window.matchMedia = (query) => frame.contentWindow!.matchMedia(query);
  frame.width = "400";
  observeMediaQuery(breakpoints.smallWidth).subscribe((matches) => seen.push(matches));
  window.matchMedia = matchMedia;
  frame.width = "900";
  await expect.poll(() => seen).toEqual([true, false]);
  frame.remove();
});
