import type { Component } from "./component";

/** A component is made on an element, on the element with an id, or with an element of its own. */
export type ComponentClass<C extends Component = Component> = new (
  element?: HTMLElement | string | null,
) => C;

const classes = new Map<string, ComponentClass>();

/**
 * Names the widget of an element without `data-nuvel-ui`: by its tag, in upper case, and where the
 * tag has several by its `type` attribute. Widgets enter themselves, so that the component base needs
 * to know none of them. The type "*" stands for all others.
 */
export function registerElementClass(tag: string, cls: ComponentClass, type = "*"): void {
  classes.set(`${tag} ${type}`, cls);
}

export function findElementClass(element: Element): ComponentClass | undefined {
  const tag = element.tagName.toUpperCase();
  const type = element.getAttribute("type")?.toLowerCase();
  return classes.get(`${tag} ${type}`) ?? classes.get(`${tag} *`);
}
