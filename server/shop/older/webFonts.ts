import families from "../../../src/fonts/fonts.json";

/** The fonts that the older editor offers. */
export const webFontNames = [
  "Roboto",
  "Playfair Display",
  "Lobster",
  "Dancing Script",
  "Lora",
].filter((name) => families.some((family) => family.name === name));

/** The text editor takes all others to have bold and italic letters. */
export const webFontsScript =
  'nuvel.fontRegistry.registerFont(new nuvel.FontDef("Lobster", nuvel.FontDef.STYLE_PLAIN));';

interface Face {
  readonly uri: string;
  readonly style?: { readonly weight?: number; readonly italic?: boolean };
}

const declareFace = (name: string, { uri, style }: Face) =>
  `@font-face { font-family: "${name}"; font-weight: ${style?.weight ?? 400}; ` +
  `font-style: ${style?.italic ? "italic" : "normal"}; font-display: swap; src: url("/${uri}"); }\n`;

/** Without Roboto, which the application has for its own screens. */
export const webFontsCss = families
  .filter(({ name }) => name !== "Roboto" && webFontNames.includes(name))
  .flatMap(({ name, fonts }) => fonts.map((face) => declareFace(name, face)))
  .join("");
