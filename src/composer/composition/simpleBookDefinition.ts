import { isBookType } from "./ProductType";

/** Only a designable cover gives the book a cover spread. */
export const CoverType = {
  DESIGNABLE: "designable",
  CUSTOM: "custom",
  LINEN: "linen",
  LEATHER: "leather",
  FELT: "felt",
} as const;
export type CoverType = (typeof CoverType)[keyof typeof CoverType];

/** Which way the text on the spine is turned. */
export const SpineOrientation = { LEFT: "left", RIGHT: "right" } as const;
export type SpineOrientation = (typeof SpineOrientation)[keyof typeof SpineOrientation];

export const DEFAULT_SPINE_ORIENTATION: SpineOrientation = SpineOrientation.LEFT;

export function isSimpleBookDefinition<Definition extends { readonly template?: unknown }>(
  definition: Definition,
): definition is Definition & { readonly template: "book" | "simplebook" } {
  return isBookType(definition.template);
}
