import { Breakpoint } from "@/vrx-ui/responsive/Breakpoint";

export { observeMediaQuery } from "@/vrx-ui/responsive/Breakpoint";

const portrait = { orientation: "portrait" } as const;
const landscape = { orientation: "landscape" } as const;

export const breakpoints = {
  xSmallWidth: new Breakpoint({ maxWidth: 500 }),
  smallWidth: new Breakpoint({ maxWidth: 767 }),
  smallHeight: new Breakpoint({ maxHeight: 424 }),
  mediumWidth: new Breakpoint({ minWidth: 768 }),
  mediumHeight: new Breakpoint({ minHeight: 425 }),
  portraitDevice: new Breakpoint(portrait),
  landscapeDevice: new Breakpoint(landscape),
  xSmallWidthPortrait: new Breakpoint({ ...portrait, maxWidth: 500 }),
  smallWidthPortrait: new Breakpoint({ ...portrait, maxWidth: 767 }),
  smallHeightPortrait: new Breakpoint({ ...portrait, maxHeight: 424 }),
  smallWidthLandscape: new Breakpoint({ ...landscape, maxWidth: 767 }),
  smallHeightLandscape: new Breakpoint({ ...landscape, maxHeight: 424 }),
  smallDevice: new Breakpoint({ maxWidth: 767, maxHeight: 424 }),
  mediumDeviceLandscape: new Breakpoint({ ...landscape, minWidth: 768, minHeight: 425 }),
  largeWidth: new Breakpoint({ minWidth: 1070 }),
} as const;

/** A list matches when any of its breakpoints does. */
export type MediaQuery = Breakpoint | readonly Breakpoint[] | string;

/** Style properties in camel case; a list gives one declaration for each value, as fallbacks need it. */
export type StyleRule = Readonly<
  Record<string, string | number | readonly (string | number)[] | undefined>
>;

function hyphenate(property: string): string {
  return property
    .replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`)
    .replace(/^ms-/, "-ms-");
}

/** The style-sheet text of a rule that applies only under the given breakpoints. */
export function createMediaRule(
  query: Breakpoint | readonly Breakpoint[],
  selector: string,
  ...rules: readonly StyleRule[]
): string {
  const declarations = rules
    .flatMap((rule) => Object.entries(rule))
    .flatMap(([property, value]) =>
      [value].flat().map((single) => `${hyphenate(property)}: ${single};`),
    );
  return `@media ${[query].flat().join(", ")} {\n${selector} {\n${declarations.join("")}\n}\n}`;
}
