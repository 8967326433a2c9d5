import { ImageLoadError } from "./errors";
import { Insets } from "./geometry";

function splitNames(names: string): string[] {
  return names.split(/\s+/).filter(Boolean);
}

export function addClass(element: Element, names: string): void {
  element.classList.add(...splitNames(names));
}

export function removeClass(element: Element, names: string): void {
  element.classList.remove(...splitNames(names));
}

export function toggleClass(element: Element, names: string, on?: boolean): void {
  for (const name of splitNames(names)) {
    element.classList.toggle(name, on);
  }
}

export function hasClass(element: Element, names: string): boolean {
  return splitNames(names).every((name) => element.classList.contains(name));
}

/** The elements below the root, or only its children, that carry all the names. */
export function getElementsByClassName(
  root: Element | Document,
  names: string,
  childrenOnly = false,
): Element[] {
  return childrenOnly
    ? [...root.children].filter((child) => hasClass(child, names))
    : [...root.getElementsByClassName(names)];
}

export function getStyle(element: Element, property: string): string {
  return getComputedStyle(element).getPropertyValue(property);
}

export type SizesKind = "margin" | "padding" | "border-width";

/** The four sides in whole pixels. */
export function getSizes(element: Element, kind: SizesKind): Insets {
  const style = getComputedStyle(element);
  const side = (name: string) => {
    const property = kind === "border-width" ? `border-${name}-width` : `${kind}-${name}`;
    return Number.parseInt(style.getPropertyValue(property), 10) || 0;
  };
  return new Insets(side("top"), side("left"), side("bottom"), side("right"));
}

export function getMargin(element: Element): Insets {
  return getSizes(element, "margin");
}

let sandbox: HTMLElement | null = null;

/** A hidden place in the page for elements that are measured. */
export function getSandbox(): HTMLElement {
  if (!sandbox) {
    sandbox = document.createElement("div");
    sandbox.style.cssText =
      "overflow: hidden; position: absolute; width: 1px; height: 1px; left: -1000px; top: -1000px";
  }
  const parent = document.body ?? document.documentElement;
  if (sandbox.parentNode !== parent) {
    parent.append(sandbox);
  }
  return sandbox;
}

type DataElement = Element & { readonly dataset?: DOMStringMap };

export function getData(element: Element, key: string): string | undefined {
  return (element as DataElement).dataset?.[toDataKey(key)];
}

/** Null removes the entry. */
export function setData(element: Node, key: string, value: unknown): void {
  const dataset = (element as DataElement).dataset;
  const dataKey = toDataKey(key);
  if (dataKey !== key) {
    console.warn(`Auto-corrected invalid dataset key '${key}' to '${dataKey}'`);
  }
  if (!dataset) {
    return;
  }
  if (value === null || value === undefined) {
    delete dataset[dataKey];
  } else {
    dataset[dataKey] = String(value);
  }
}

function toDataKey(key: string): string {
  return key.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase());
}

export function getDataset(element: Element): Record<string, string | undefined> {
  return { ...(element as DataElement).dataset };
}

export function setDataset(element: Element, values: Readonly<Record<string, unknown>>): void {
  for (const [key, value] of Object.entries(values)) {
    setData(element, key, value);
  }
}

export function addEventListener(
  target: EventTarget,
  type: string,
  listener: (event: never) => void,
  options?: AddEventListenerOptions,
): void {
  target.addEventListener(type, listener as EventListener, options);
}

export function removeEventListener(
  target: EventTarget,
  type: string,
  listener: (event: never) => void,
  options?: EventListenerOptions,
): void {
  target.removeEventListener(type, listener as EventListener, options);
}

export function loadImage(image: HTMLImageElement, source: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const listeners = new AbortController();
    const settle = (done: () => void) => () => {
      listeners.abort();
      done();
    };
    const fail = () =>
      reject(new ImageLoadError(image, `Unable to load the image ${source.slice(0, 200)}`));
    image.addEventListener(
      "load",
      settle(() => resolve(image)),
      { signal: listeners.signal },
    );
    image.addEventListener("error", settle(fail), { signal: listeners.signal });
    image.src = source;
  });
}

export function dataURLtoBlob(dataUrl: string): Blob {
  const [, type = "", base64, content = ""] = /^data:([^,]*?)(;base64)?,(.*)$/s.exec(dataUrl) ?? [];
  const data = base64
    ? Uint8Array.from(atob(content), (character) => character.charCodeAt(0))
    : decodeURIComponent(content);
  return new Blob([data], { type });
}

export function replace(oldElement: ChildNode, newElement: Node): void {
  oldElement.replaceWith(newElement);
}

export function clear(element: Element): void {
  element.replaceChildren();
}

/** Visits the descendants in document order; a false result skips those of that element. */
export function forEachChild(element: Element, callback: (child: Element) => unknown): void {
  for (const child of [...element.children]) {
    if (callback(child) !== false) {
      forEachChild(child, callback);
    }
  }
}
