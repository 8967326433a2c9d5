/*
 * Destroys a panel that has a plain signal, two declared signals, a field and a method, then tries
 * each kind of member. The declared signals must stay usable and empty, while the others raise an
 * error.
 */
import { expect, it, vi } from "vitest";
import { DefaultDestroyable } from "./DefaultDestroyable";
import { DestroyedError } from "./errors";
import { Signal, signal } from "./Signal";

class Panel extends DefaultDestroyable {
  title = "Layouts";
  readonly onPlain = new Signal();
  @signal(Panel.prototype.initResize) readonly onResize!: Signal;
  @signal readonly onUnread!: Signal;
  readonly stopped: string[];

  constructor(stopped: string[]) {
    super();
    this.stopped = stopped;
  }

  getTitle() {
    return this.title;
  }

  private initResize() {
    // The returned function reads `title` when the signal ends, so it works only if signals are
    // cleared before the fields are replaced.
    return () => void this.stopped.push(this.title);
  }
}

it("refuses every use after destruction but a late disconnect", () => {
  const stopped: string[] = [];
  const panel = new Panel(stopped);
  const handler = vi.fn();
  panel.onResize.connect(handler);
  // Kept from before the destruction, since `onPlain` is an ordinary field and can't be read
  // afterwards.
  const plain = panel.onPlain.connect(handler);
  expect(panel.isDestroyed()).toBe(false);

  panel.destroy();

  expect(panel.isDestroyed()).toBe(true);
  expect(stopped).toEqual(["Layouts"]);
  expect(plain.isEmpty()).toBe(true);
  expect(panel.onResize.disconnect(handler).isEmpty()).toBe(true);
  expect(panel.onUnread.isEmpty()).toBe(true);
  for (const use of [
    () => panel.title,
    () => {
      panel.title = "";
    },
    () => panel.getTitle(),
    () => panel.destroy(),
  ]) {
    expect(use).toThrow(new DestroyedError());
  }
  // The object is frozen, so a new property is refused by the platform itself and not with
  // `DestroyedError`.
  expect(() => Object.assign(panel, { more: 1 })).toThrow(TypeError);
});
