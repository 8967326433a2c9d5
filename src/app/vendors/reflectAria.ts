const names =
  "Checked Expanded HasPopup Hidden Label Modal MultiSelectable Orientation PosInSet Pressed Selected " +
  "SetSize ValueMax ValueMin ValueNow";

/** Firefox has the properties that write these attributes only since 119. */
export function reflectAria(): void {
  if ("ariaLabel" in Element.prototype) return;
  reflect("role", "role");
  for (const name of names.split(" ")) reflect(`aria${name}`, `aria-${name.toLowerCase()}`);
}

function reflect(property: string, attribute: string): void {
  Object.defineProperty(Element.prototype, property, {
    configurable: true,
    enumerable: true,
    get(this: Element) {
      return this.getAttribute(attribute);
    },
    set(this: Element, value: string | null) {
      if (value === null) this.removeAttribute(attribute);
      else this.setAttribute(attribute, value);
    },
  });
}
