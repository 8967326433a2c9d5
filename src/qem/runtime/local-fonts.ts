import { FontDef, fontRegistry } from "@/nuvel/core/fonts";
import { LocalizedString, type LocalizedTexts } from "@/nuvel/core/text/localized-string";

/** A font file that came with the container. Several entries of one name are its styles. */
export interface LocalFont {
  readonly name: string;
  readonly displayName?: LocalizedTexts | null;
  readonly bold: boolean;
  readonly italic: boolean;
  readonly url?: string;
}

/** Offers these fonts in place of all others, and declares their faces in the style element of that id. */
export function registerLocalFonts(entries: readonly LocalFont[], styleElementId: string): void {
  const families = new Map<string, { styles: number; displayName: LocalizedString | null }>();
  for (const entry of entries) {
    const { name, displayName } = entry;
    const family = families.get(name);
    // Styles add up as bits, so a bold and an italic file give a family with both. The display
    // name is taken from the first entry of a name.
    if (family) family.styles |= styleOf(entry);
    else {
      const text = displayName ? new LocalizedString(displayName) : null;
      families.set(name, { styles: styleOf(entry), displayName: text });
    }
  }

  fontRegistry.clear();
  // The registry is already empty at this point, but an existing style element stays as it is.
  if (families.size === 0) return;
  for (const [name, { styles, displayName }] of families) {
    fontRegistry.registerFont(new FontDef(name, styles, displayName));
    fontRegistry.registerWebFont(name, "");
  }

  const style = document.createElement("style");
  style.id = styleElementId;
  style.type = "text/css";
  // Entries without a url give null, which becomes an empty array and so vanishes from the list.
  style.textContent = entries.flatMap((entry) => toFaceRule(entry) ?? []).join("\n");
  const previous = document.getElementById(styleElementId);
  // Replacing the element keeps its id unique when fonts are refreshed.
  if (previous) previous.replaceWith(style);
  else document.head.append(style);
}

function styleOf({ bold, italic }: LocalFont): number {
  if (bold) return italic ? FontDef.STYLE_BOLD_ITALIC : FontDef.STYLE_BOLD;
  return italic ? FontDef.STYLE_ITALIC : FontDef.STYLE_PLAIN;
}

function toFaceRule({ name, url, bold, italic }: LocalFont): string | null {
  if (!url) return null;
  const weight = bold ? "bold" : "normal";
  const style = italic ? "italic" : "normal";
  return `@font-face { font-family: ${quote(name)}; font-weight: ${weight}; font-style: ${style}; src: url(${quote(url)}) format("truetype"); }`;
}

/**
 * Escapes quotes and backslashes, which would otherwise end or alter the CSS string: `a"b` becomes
 * `"a\"b"`.
 */
const quote = (text: string) => `"${text.replace(/["\\]/g, "\\$&")}"`;
