import type { Component } from "./component";
import { keysOf } from "./dom-listener-list";

/** Gives an element what the browser gives its own buttons: a place in the reading order and presses by key. */
export function makePressable(component: Component, press: () => void): void {
  const { element } = component;
  element.setAttribute("role", element.getAttribute("role") ?? "button");
  element.tabIndex = Math.max(0, element.tabIndex);
  keysOf(component).add((event) => {
    const { key, target } = event.getOriginalEvent();
    if (target === element && (key === "Enter" || key === " ")) {
      event.preventDefault();
      press();
    }
  });
}
