/*
 * Runs a small subclass of NuvelObject through two contracts. The first group destroys carts and
 * checks what still answers and what raises; the second checks order, context and removal of named
 * event handlers. Each test builds its own carts, since a destroyed one cannot be used again.
 */
import { describe, expect, it, vi } from "vitest";
import { AlreadyDestroyedError } from "./errors";
import { type ListenerList, listOf } from "./listener-list";
import { NuvelObject } from "./object";
import { register } from "./registry";

/**
 * Has a field, a method, an accessor and a list, so that each kind of member meets the poisoning
 * in `destroy()`.
 */
class Cart extends NuvelObject {
  static {
    register(this, "test.Cart");
  }
  items = ["book"];
  get size(): number {
    return this.items.length;
  }
  empty(): void {
    this.items = [];
  }
  onEmptied(): ListenerList<Cart> {
    return listOf(this, "onEmptied");
  }
}

describe("a destroyed object", () => {
  it("tells its listeners once and still answers them", () => {
    const cart = new Cart();
    const listener = vi.fn();
    cart.onDestroyed().add(listener);
    cart.destroy();
    expect(listener.mock.calls).toEqual([[null]]);
    expect(cart.isDestroyed()).toBe(true);
    expect(cart.onDestroyed().isEmpty()).toBe(true);
    // The poisoned prototype is put before `Cart.prototype`, not in its place, so `instanceof`
    // still holds.
    expect(cart instanceof Cart).toBe(true);
  });

  it.each<[string, (cart: Cart) => unknown]>([
    ["an own method", (cart) => cart.empty()],
    ["an inherited method", (cart) => cart.on("change", () => {})],
    ["a list", (cart) => cart.onEmptied()],
    ["destroying it again", (cart) => cart.destroy()],
    ["reading a field", (cart) => cart.items],
    ["writing a field", (cart) => (cart.items = [])],
    ["a computed member", (cart) => cart.size],
  ])("raises on %s", (_, use) => {
    const cart = new Cart();
    cart.destroy();
    expect(() => use(cart)).toThrow(AlreadyDestroyedError);
    expect(() => use(cart)).toThrow("test.Cart");
    // The poisoned prototype is shared by destroyed carts alone, so a new cart must work even
    // after another was destroyed.
    expect(() => use(new Cart())).not.toThrow();
  });
});

describe("named events", () => {
  it("reach the handlers in order, with the context, the event and the arguments", () => {
    const cart = new Cart();
    const calls: unknown[] = [];
    const screen = { name: "screen" };
    cart.on("change", function (this: unknown, event, ...args) {
      calls.push(this, event.type, args);
    });
    cart.on(
      "change",
      function (this: unknown) {
        calls.push(this);
      },
      screen,
    );
    cart.trigger("change", 1, "two").trigger("other");
    expect(calls).toEqual([cart, "change", [1, "two"], screen]);
  });

  it("drop a handler after one call, by handler and context, by type and altogether", () => {
    const cart = new Cart();
    const handler = vi.fn();
    const [first, second] = [{}, {}];
    cart.one("change", handler).trigger("change").trigger("change");
    expect(handler).toHaveBeenCalledTimes(1);
    cart.on("change", handler, first).on("change", handler, second);
    cart.off("change", handler, first).trigger("change");
    // The slice skips the call made through `one`; of the two contexts only `second` is left.
    expect(handler.mock.contexts.slice(1)).toEqual([second]);
    cart.on("open", handler).off("change").trigger("change");
    // Still two calls: `off("change")` took the last change handler, and "open" has not been
    // triggered yet.
    expect(handler).toHaveBeenCalledTimes(2);
    cart.off("").trigger("open");
    expect(handler).toHaveBeenCalledTimes(2);
  });
});
