const KEPT = new Set("a b br em i li ol p small strong u ul".split(" "));
/** Their content is no text for the user. */
const DROPPED = new Set("script style template noscript iframe object".split(" "));

/** Null for a URL that is no web page, such as a script. */
export function toWebAddress(address: string | null): string | null {
  try {
    const url = new URL(address || "none:", qem.getBaseUrl() || document.baseURI);
    return /^https?:$/.test(url.protocol) ? url.href : null;
  } catch {
    return null;
  }
}

/** The text of the markup with its plain formatting and its links, in new nodes. */
export function sanitize(markup: string): Node[] {
  return copyChildren(new DOMParser().parseFromString(markup, "text/html").body);
}

function copyChildren(parent: Node): Node[] {
  return [...parent.childNodes].flatMap((node) => {
    if (node instanceof Text) return [document.createTextNode(node.data)];
    if (!(node instanceof Element) || DROPPED.has(node.localName)) return [];
    if (!KEPT.has(node.localName)) return copyChildren(node);
    const copy = document.createElement(node.localName);
    const href = node.localName === "a" && toWebAddress(node.getAttribute("href"));
    if (href) Object.assign(copy, { href, target: "_blank", rel: "noopener noreferrer" });
    copy.append(...copyChildren(node));
    return [copy];
  });
}
