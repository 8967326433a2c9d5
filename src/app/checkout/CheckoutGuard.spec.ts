import { TestBed } from "@angular/core/testing";
import { Router, UrlSegment } from "@angular/router";
import { describe, expect, it, vi } from "vitest";
import { CartService } from "../cart/CartService";
import { useShop } from "../testing/application";
import { stub } from "../testing/stub";
import { UpdateService } from "../update/UpdateService";
import { UserService } from "../user/UserService";
import { CartOrder } from "./CartOrder";
import { CheckoutGuard } from "./CheckoutGuard";
import { CheckoutService } from "./CheckoutService";
import { createCartService, giftCard } from "./testing/carts";

useShop();

type Fact =
  | "empty"
  | "outdated"
  | "anonymous"
  | "shipping"
  | "payment"
  | "placed"
  | "uploaded"
  /** Since the order was uploaded or placed. */
  | "cleared"
  | "added"
  | "multiplied";

/** The page at which a customer arrives, and where a login would lead on to. */
async function open(page: string, facts: readonly Fact[]): Promise<string> {
  const { carts } = createCartService();
  const cart = carts.getCart();
  if (!facts.includes("empty")) cart.addItem(giftCard());
  const checkout = stub<CheckoutService>({
    getSelectedShipping: () => (facts.includes("shipping") ? {} : null),
    getSelectedPayment: () => (facts.includes("payment") ? {} : null),
  });
  const setTargetUrl = vi.fn();
  const getSessionStatus = () => !facts.includes("anonymous");
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: CartService, useValue: carts },
      { provide: CheckoutService, useValue: checkout },
      { provide: UserService, useValue: stub<UserService>({ getSessionStatus, setTargetUrl }) },
      { provide: UpdateService, useValue: { isUpToDate: () => !facts.includes("outdated") } },
      { provide: Router, useValue: { parseUrl: (url: string) => url } },
    ],
  });
  const order = TestBed.inject(CartOrder);
  order.setUploaded();
  if (facts.includes("placed")) order.place();
  else if (!facts.includes("uploaded")) order.forget();
  if (facts.includes("cleared")) carts.clearCart();
  if (facts.includes("added")) cart.addItem(giftCard());
  if (facts.includes("multiplied")) carts.updateItemQuantity(1, 2);
  const url = `/checkout/${page}`;
  const answer = await TestBed.inject(CheckoutGuard).canActivate(
    { url: [new UrlSegment(page, {})] },
    { url },
  );
  const stops = [answer === true ? url : answer, setTargetUrl.mock.lastCall?.[0]];
  return stops
    .filter(Boolean)
    .map((stop) => String(stop).split("/")[2])
    .join(", then ");
}

describe("a page of the checkout", () => {
  it.each<[string, Fact[], string]>([
    ["shipping", ["empty", "anonymous"], "cart"],
    ["shipping", ["outdated"], "cart"],
    ["summary", ["anonymous"], "login, then summary"],
    ["payment", [], "shipping"],
    ["payment", ["shipping"], "payment"],
    ["address", ["shipping"], "payment"],
    ["upload", ["shipping", "payment"], "upload"],
    ["finish", ["shipping", "payment"], "cart"],
    ["finish", ["placed", "outdated"], "finish"],
    ["finish", ["placed", "anonymous"], "finish"],
    ["finish", ["placed", "cleared"], "finish"],
    ["finish", ["placed", "added"], "cart"],
    ["redirect", [], "cart"],
    ["redirect", ["uploaded"], "redirect"],
    ["redirect", ["uploaded", "multiplied"], "cart"],
  ])("%s with %j leads to %s", async (page, facts, expected) => {
    expect(await open(page, facts)).toBe(expected);
  });
});
