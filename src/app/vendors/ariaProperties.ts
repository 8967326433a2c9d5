const properties = [
  "role",
  "ariaChecked",
  "ariaExpanded",
  "ariaHasPopup",
  "ariaHidden",
  "ariaLabel",
  "ariaModal",
  "ariaMultiSelectable",
  "ariaOrientation",
  "ariaPosInSet",
  "ariaPressed",
  "ariaSelected",
  "ariaSetSize",
  "ariaValueMax",
  "ariaValueMin",
  "ariaValueNow",
];

/** Adds the properties that write what screen readers say. Firefox has them only since 119. */
export function addAriaProperties(prototype: Element): void {
  for (const property of properties) {
    const attribute = property.replace("aria", "aria-").toLowerCase();
    Object.defineProperty(prototype, property, {
      get(this: Element) {
        return this.getAttribute(attribute);
      },
      set(this: Element, value: string | null) {
        if (value === null) this.removeAttribute(attribute);
        else this.setAttribute(attribute, value);
      },
    });
  }
}
