import type { Component } from "./component";

/** A component is made on an element, on the element with an id, or with an element of its own. */
export type ComponentClass<C extends Component = Component> = new (
  element?: HTMLElement | string | null,
) => C;

const classes = new Map<string, ComponentClass>();

/**
 * Names the widget of an element without `data-nuvel-ui`: by its tag, in upper case, and where the
 * tag has several by its `type` attribute. The type "*" stands for all others, "classid" for objects
 * with that attribute. Widgets enter themselves, so that the component base needs to know none.
 */
export function registerElementClass(tag: string, cls: ComponentClass, type = "*"): void {
  classes.set(`${tag} ${type}`, cls);
}

export function findElementClass(element: Element): ComponentClass | undefined {
  const tag = element.tagName.toUpperCase();
  const type = element.getAttribute("type") ?? (element as Partial<HTMLInputElement>).type ?? "";
  const candidates = [type.toLowerCase(), element.hasAttribute("classid") ? "classid" : "*", "*"];
  return candidates.map((candidate) => classes.get(`${tag} ${candidate}`)).find(Boolean);
}
