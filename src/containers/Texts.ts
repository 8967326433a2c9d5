import families from "@/fonts/fonts.json";
import type { InstalledFont } from "@/qem-native/common/container";
import { toDataUrl } from "./base64";
import type { Controls } from "./Controls";
import { request } from "./Disk";

const PIXELS_PER_MILLIMETRE = 96 / 25.4;

interface FontFile {
  readonly uri: string;
  readonly style?: { readonly weight?: number; readonly italic?: boolean };
}

const faces = families
  .flatMap(({ name, fonts }) =>
    fonts.map(({ uri, style }: FontFile) => ({
      name,
      url: new URL(uri, document.baseURI).href,
      weight: style?.weight ?? 400,
      italic: style?.italic ?? false,
    })),
  )
  .filter(({ weight }) => weight === 400 || weight === 700);

/** Draws the HTML documents of texts. Their sides are millimetres. */
export class Texts {
  private readonly fontFiles = new Map<string, string>();

  constructor(private readonly controls: Controls) {}

  /** The application's own fonts, one entry for each file. */
  listFonts(): InstalledFont[] {
    return faces.map(({ name, url, weight, italic }) => ({
      fontName: name,
      url,
      supportsRegular: weight === 400 && !italic,
      supportsItalic: weight === 400 && italic,
      supportsBold: weight === 700 && !italic,
      supportsBoldItalic: weight === 700 && italic,
    }));
  }

  renderForPrint(html: string, width: number, height: number, dpi: number) {
    return this.render(html, width, height, (Math.max(width, height) * dpi) / 25.4);
  }

  /** A PNG file as a data URL; `size` is its longer side in pixels. */
  async render(html: string, width: number, height: number, size: number) {
    await this.controls.pass("text");
    const { markup, overflow } = await this.layOut(html, width, height);
    const canvas = document.createElement("canvas");
    const scale = size / Math.max(width, height);
    canvas.width = Math.max(1, Math.round(width * scale));
    canvas.height = Math.max(1, Math.round(height * scale));

    const box = `0 0 ${width * PIXELS_PER_MILLIMETRE} ${height * PIXELS_PER_MILLIMETRE}`;
    // An SVG image loads nothing, so it has to carry its fonts.
    const fonts = await declareFonts(html, (url) => this.readFont(url));
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${canvas.width}" height="${canvas.height}" viewBox="${box}"><style>${fonts}</style><foreignObject width="100%" height="100%">${markup}</foreignObject></svg>`;
    const image = new Image();
    image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
    await image.decode();
    canvas.getContext("2d")?.drawImage(image, 0, 0);
    return { url: canvas.toDataURL(), overflow };
  }

  /** In a frame that runs no scripts: a text may have come with somebody else's export. */
  async layOut(html: string, width: number, height: number) {
    // Only inside the paragraphs: the line break behind the last one is no line of the text.
    const style = `body, p { margin: 0 } body { width: ${width}mm } p { white-space: pre-wrap }`;
    const fontRules = await declareFonts(html, async (url) => url);
    const frame = document.createElement("iframe");
    frame.setAttribute("sandbox", "allow-same-origin");
    frame.style.cssText = "position: fixed; visibility: hidden";
    frame.srcdoc = `<!doctype html>${html.replace(">", () => `><style id="fonts">${fontRules}</style><style>${style}</style>`)}`;
    await new Promise((resolve) => {
      frame.onload = resolve;
      document.body.append(frame);
    });
    try {
      const { body, documentElement, fonts } = frame.contentDocument!;
      await Promise.all(Array.from(fonts, (face) => face.load()));
      const exceeds = (pixels: number, side: number) => pixels > side * PIXELS_PER_MILLIMETRE + 1;
      const overflow = exceeds(body.offsetHeight, height) || exceeds(body.scrollWidth, width);
      documentElement.querySelector("#fonts")?.remove();
      return { markup: new XMLSerializer().serializeToString(documentElement), overflow };
    } finally {
      frame.remove();
    }
  }

  private async readFont(url: string): Promise<string> {
    const data = this.fontFiles.get(url) ?? (await toDataUrl(await (await request(url)).blob()));
    this.fontFiles.set(url, data);
    return data;
  }
}

/** The rules for the fonts that a document names. */
async function declareFonts(
  html: string,
  locate: (url: string) => Promise<string>,
): Promise<string> {
  const rules = faces
    .filter(({ name }) => html.includes(name))
    .map(async ({ name, url, weight, italic }) => {
      const style = italic ? "italic" : "normal";
      return `@font-face { font-family: "${name}"; font-weight: ${weight}; font-style: ${style}; src: url(${await locate(url)}) }`;
    });
  return (await Promise.all(rules)).join("");
}
