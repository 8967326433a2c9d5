import type { Type } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { onTestFinished } from "vitest";
import { sendMouse } from "@/zirca-ui/testing/input";

/** A component in the page, checked for changes as in the application. */
export function render<T>(component: Type<T>) {
  onTestFinished(() => void TestBed.resetTestingModule());
  const fixture = TestBed.createComponent(component);
  fixture.autoDetectChanges();
  fixture.detectChanges();
  const screen = fixture.componentInstance;
  return {
    fixture,
    screen,
    /** Changes fields that the template binds. */
    set(fields: Partial<T>): void {
      Object.assign(screen as object, fields);
      fixture.changeDetectorRef.markForCheck();
      fixture.detectChanges();
    },
  };
}

/** In the whole page, since overlays lie outside their component. */
export function findAll<T extends HTMLElement = HTMLElement>(selector: string): T[] {
  return [...document.querySelectorAll<T>(selector)];
}

export function find<T extends HTMLElement = HTMLElement>(selector: string, index = 0): T {
  const element = findAll<T>(selector)[index];
  if (!element) throw new Error(`There is no ${selector} at index ${index}`);
  return element;
}

export type Place = readonly [x: number, y: number];

/** By shares of the element's width and height. */
export function placeIn(element: Element, across = 0.5, down = 0.5): Place {
  const { x, y, width, height } = element.getBoundingClientRect();
  return [x + across * width, y + down * height];
}

export const mouse = {
  press: (place: Place) => sendMouse("mousePressed", ...place),
  move: (place: Place) => sendMouse("mouseMoved", ...place),
  release: (place: Place) => sendMouse("mouseReleased", ...place),
};

/** With a real mouse, once everything has come to rest. A busy machine doesn't make a long press of it. */
export async function click(target: Element | Place): Promise<void> {
  await settle();
  const place = target instanceof Element ? placeIn(target) : target;
  await mouse.move(place);
  await Promise.all([mouse.press(place), mouse.release(place)]);
}

export async function drag(from: Place, to: Place): Promise<void> {
  await mouse.press(from);
  await mouse.move(to);
  await mouse.release(to);
}

/** Waits for the next frame and for the end of what moves. */
export async function settle(): Promise<void> {
  await new Promise(requestAnimationFrame);
  const ending = document
    .getAnimations()
    .filter(({ effect }) => Number.isFinite(effect?.getComputedTiming().endTime));
  await Promise.allSettled(ending.map(({ finished }) => finished));
}
