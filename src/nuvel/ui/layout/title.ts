import { Component } from "../component";
import { makePressable } from "../pressable";

/** The first child of that tag, appended when it is missing. */
export function ensureChild(parent: HTMLElement, tagName: string): HTMLElement {
  const existing = [...parent.children].find((child) => child.localName === tagName);
  if (existing) {
    return existing as HTMLElement;
  }
  const child = document.createElement(tagName);
  parent.append(child);
  return child;
}

/** Lets a title be pressed by pointer and by key, as a button is. */
export function createTitle(element: HTMLElement, onPress: () => void): Component {
  const title = Component.fromElement(element);
  title.onTap().add(onPress);
  makePressable(title, onPress);
  return title;
}
