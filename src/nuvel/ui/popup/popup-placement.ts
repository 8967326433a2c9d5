import { Direction } from "../../core/geometry/direction";
import type { Component } from "../component";
import { uiWindow } from "../page";
import type { Popup } from "./popup";

/** The given direction, else the one in which the larger part of the window lies. */
export function getEffectiveDirection(button: Component, direction: Direction | null): Direction {
  if (direction !== null) {
    return direction;
  }
  const position = button.getPosition(uiWindow);
  const x = position.getX() + button.getOuterWidth() / 2;
  const y = position.getY() + button.getOuterHeight() / 2;
  return (
    (x < uiWindow.getWidth() / 2 ? Direction.EAST : Direction.WEST) |
    (y < uiWindow.getHeight() / 2 ? Direction.SOUTH : Direction.NORTH)
  );
}

/** Puts an open popup beside a widget: above or below it, or to its side where the direction says only that. */
export function placeBeside(popup: Popup, anchor: Component, direction: Direction): void {
  const across = anchor.getOuterWidth() - popup.getOuterWidth();
  const down = anchor.getOuterHeight() - popup.getOuterHeight();
  const isVertical = (direction & (Direction.NORTH | Direction.SOUTH)) !== 0;
  let x = across / 2;
  if (direction & Direction.WEST) {
    x = isVertical ? across : -popup.getOuterWidth();
  } else if (direction & Direction.EAST) {
    x = isVertical ? 0 : anchor.getOuterWidth();
  }
  let y = down / 2;
  if (direction & Direction.NORTH) {
    y = -popup.getOuterHeight();
  } else if (direction & Direction.SOUTH) {
    y = anchor.getOuterHeight();
  }
  popup.setXY(x, y, anchor);
  popup.updateLayout();
}
