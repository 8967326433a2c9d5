/** By their markup: a screen shows the same icons many times, and a copy takes a fraction of the parsing. */
const parsedIcons = new Map<string, SVGSVGElement | null>();

/** The drawing in an icon file, without anything that could run: some icons come from a server's catalogue. */
export function parseIcon(markup: string): SVGSVGElement | null {
  let icon = parsedIcons.get(markup);
  if (icon === undefined) {
    icon = parse(markup);
    parsedIcons.set(markup, icon);
  }
  return icon && (icon.cloneNode(true) as SVGSVGElement);
}

function parse(markup: string): SVGSVGElement | null {
  const svg = new DOMParser().parseFromString(markup, "text/html").querySelector("svg");
  if (!svg) return null;
  for (const element of svg.querySelectorAll("script, foreignObject, a")) element.remove();
  for (const element of [svg, ...svg.querySelectorAll("*")]) {
    for (const name of element.getAttributeNames()) {
      if (name.startsWith("on")) element.removeAttribute(name);
    }
  }
  return svg;
}
