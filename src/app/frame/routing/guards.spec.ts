import type { Type } from "@angular/core";
import { type ActivatedRouteSnapshot, convertToParamMap } from "@angular/router";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { PrintsClientRouteComponent } from "../../composer/prints/page/PrintsClientRouteComponent";
import { createApp } from "../../testing/application";
import { stub } from "../../testing/stub";
import { CustomRouteReuseStrategy } from "./CustomRouteReuseStrategy";
import { EditorSelectorGuard } from "./EditorSelectorGuard";

const { ProductTag } = qem.portfolio;
const W = "option_tag.tagproductcreationworkflow:";

afterEach(() => vi.restoreAllMocks());

describe("the editor's selection", () => {
  const navigate = vi.fn();
  const currentNavigation = vi.fn();
  const navigateToStartPage = vi.fn();
  const product = (...tags: readonly string[]) =>
    ({ hasTag: (tag: string) => tags.includes(tag) }) as qem.portfolio.Product;
  const item = (...tags: readonly string[]) =>
    ({ getProduct: () => product(...tags) }) as unknown as qem.cart.CartItem;

  const create = ({
    platform = "android",
    current = undefined as qem.cart.CartItem | undefined,
    found = item(),
  } = {}) =>
    new EditorSelectorGuard(
      stub({
        getCartItem: () => current,
        getCartItemById: async (id: number) => (id === 7 ? found : undefined),
      }),
      stub({
        getProduct: async (id: number) => {
          if (id === 404) throw new Error("no such product");
          return product(ProductTag.PHOTOBOOK);
        },
      }),
      stub({ navigate, currentNavigation }),
      createApp({ platform }),
      stub({ navigateToStartPage }),
    );
  const routeOf = (parameters: Record<string, string>) =>
    ({ paramMap: convertToParamMap(parameters) }) as ActivatedRouteSnapshot;

  beforeEach(() => {
    vi.clearAllMocks();
    vi.spyOn(console, "warn").mockReturnValue();
  });

  it.each([
    [[ProductTag.COMPOSER_WALL_DECOR, `${W}composersimplebook`], "/zoduRazer", "/zoduRazer"],
    [[ProductTag.COMPOSER_MULTI_PAGE_SIMPLE], "/simpleMultiPage", "/simpleMultiPage/editor"],
    [[`${W}composersimplebook`, `${W}curationselection`], "/simpleBook", "/simpleBook/editor"],
    [[`${W}composersimpleproducts`], "/simpleProducts", "/simpleProducts"],
    [[`${W}composeronly`, ProductTag.PHOTOBOOK], "/composer", "/composer"],
    [[`${W}themeselection`], "/themeWizard", "/composer"],
    [[ProductTag.PHOTOBOOK, `${W}forcewizard`], "/photobookWizard/workflowSelection", "/composer"],
    [[`${W}forcewizard`], "/photobookWizard/wizard", "/composer"],
    [["category.pk_cards", `${W}gridpagelayout`], "/gridPageLayoutEditor", "/composer"],
    [["category.pk_cards"], "/themeWizard", "/composer"],
    [[], "/composer", "/composer"],
  ])("of a product with %j opens %s, and %s for editing", (tags, created, edited) => {
    const guard = create();
    expect([guard.getTarget(product(...tags)), guard.getTarget(product(...tags), true)]).toEqual([
      created,
      edited,
    ]);
  });

  it("opens nothing once the user has gone elsewhere", async () => {
    currentNavigation.mockReturnValueOnce({ id: 1 }).mockReturnValueOnce({ id: 2 });
    await create().canActivate(routeOf({ productId: "3" }));
    expect([navigate.mock.calls, navigateToStartPage.mock.calls]).toEqual([[], []]);
  });

  it("lets iOS users choose their photos first", () => {
    const book = product(`${W}composersimplebook`, `${W}curationselection`);
    expect(create({ platform: "ios" }).getTarget(book)).toBe("/simpleBook/curation");
    expect(create({ platform: "ios" }).getTarget(book, true)).toBe("/simpleBook/editor");
  });

  it.each([
    ["a cart item", { cartItemId: "7", productId: "3" }, ["/composer", { cartItemId: "7" }]],
    [
      "a product with a theme",
      { cartItemId: "0", productId: "3", productOptions: "{}", themeUrl: "a/b", layoutUrl: "c" },
      [
        "/photobookWizard/workflowSelection",
        { productId: "3", productOptions: "{}", themeUrl: "a%2Fb", layoutUrl: "c" },
      ],
    ],
    [
      "a product with half a theme",
      { productId: "3", themeUrl: "a" },
      ["/photobookWizard/workflowSelection", { productId: "3" }],
    ],
    ["the current item", {}, ["/composer", {}]],
  ])("hands on %s", async (_, parameters, command) => {
    const answer = await create({ current: item() }).canActivate(routeOf(parameters));
    expect(answer).toBe(false);
    expect(navigate).toHaveBeenCalledExactlyOnceWith(command, { replaceUrl: false });
  });

  it.each([
    ["an unknown cart item", { cartItemId: "8" }, "Failed to find cartItem with cartItemId=8"],
    ["an unknown product", { productId: "404" }, new Error("no such product")],
    ["nothing", {}, "Unable to find matching editor"],
  ])("leads to the start page for %s", async (_, parameters, warning) => {
    await create().canActivate(routeOf(parameters));
    expect(navigateToStartPage).toHaveBeenCalledOnce();
    expect(console.warn).toHaveBeenCalledExactlyOnceWith(warning);
  });
});

it("keeps a screen while only its parameters change, but builds the prints page anew", () => {
  const strategy = new CustomRouteReuseStrategy();
  const routeConfig = {};
  const isReused = (component: Type<unknown>, config = routeConfig) =>
    strategy.shouldReuseRoute(
      stub({ routeConfig, component }),
      stub({ routeConfig: config, component }),
    );
  expect([
    isReused(class {}),
    isReused(class {}, {}),
    isReused(PrintsClientRouteComponent),
  ]).toEqual([true, false, false]);
});
