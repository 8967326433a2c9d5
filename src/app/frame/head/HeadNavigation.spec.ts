import { BehaviorSubject } from "rxjs";
import { afterEach, describe, expect, it, vi } from "vitest";
import { ShortcutService } from "../../services/keyboard/ShortcutService";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import { StorageListenerList } from "../../utils/StorageListenerList";
import "../../shared/filters/filters";
import "../../templates";
import { canvas, posters } from "../testing/categories";
import "./HeadNavigation";

function start({
  platform = "browser",
  device = "desktop",
  quantity = 0,
  products = {},
}: {
  readonly platform?: string;
  readonly device?: string;
  readonly quantity?: number;
  readonly products?: object;
} = {}) {
  const active = new StorageListenerList<object | null>(null);
  const router = { url: "/shop" };
  const cart = {
    getTotalQuantity: () => quantity,
    getPriceCart: () => ({ getPrice: () => 24.95 }),
  };
  const older = startOlderFramework({
    vrxApp: {
      platform,
      device,
      isProjectStorageDisabled: () => false,
      getBrandingValue: (_: unknown, standard: unknown) => standard,
    },
    Router: router,
    HistoryService: {
      onUrlChange$: new BehaviorSubject("/project/list"),
      canGoBack: () => true,
      canGoForward: () => false,
    },
    UserService: { loggedInListenerList: new StorageListenerList(false) },
    WorkflowService: { isInCart: () => false, goToStartPage: vi.fn() },
    UpdateService: { onUpdateApplied: () => new nuvel.ListenerList() },
    DialogService: {},
    ShortcutService: new ShortcutService(),
    CartService: { cartChangedListeners: new StorageListenerList(cart) },
    ProductService: {
      isShopNavigationEnabled: false,
      onCategoryChanged: () => active,
      onNavPageChanged: () => active,
      getCategories: async () => [canvas],
      getCategorySubtree: (searched: object) =>
        searched === posters ? [canvas, posters] : [canvas],
      ...products,
    },
  });
  const show = (tag: string) => {
    const { element, scope } = older.compile(`<${tag}></${tag}>`);
    shown.push(() => {
      scope.$destroy();
      element.remove();
    });
    const texts = (selector: string) =>
      element
        .find(selector)
        .toArray()
        .map((entry) => entry.textContent!.trim());
    return { element, scope, texts };
  };
  return { active, router, show };
}

const shown: (() => void)[] = [];
afterEach(() => {
  for (const remove of shown.splice(0)) remove();
});

it("prints the build's details once, however many headers were shown and left", () => {
  const log = vi.spyOn(console, "log").mockImplementation(() => undefined);
  const { show } = start({ platform: "osx" });
  show("head-navigation");
  shown.pop()!();
  show("head-navigation");
  window.dispatchEvent(new KeyboardEvent("keydown", { key: "q", metaKey: true }));
  expect(log).toHaveBeenCalledExactlyOnceWith("Build Info", expect.anything());
  log.mockRestore();
});

describe("the breadcrumbs", () => {
  it("end with the product, once it is known", async () => {
    const { active, router, show } = start({
      products: { getProduct: async (id: number) => ({ getName: () => `product ${id}` }) },
    });
    const { texts } = show("breadcrumbs");
    router.url = "/shop/product/12;optionPresets={}";
    active.trigger(posters);
    await expect.poll(() => texts("li")).toEqual(["", "canvas", "posters", "product 12"]);
  });

  it("forget a product that comes after the customer has gone on", async () => {
    let deliver!: (product: object) => void;
    const getProduct = () =>
      new Promise<object>((resolve) => {
        deliver = resolve;
      });
    const { active, router, show } = start({ products: { getProduct } });
    const { texts } = show("breadcrumbs");
    router.url = "/shop/product/12";
    active.trigger(posters);
    await expect.poll(() => texts("li")).toHaveLength(3);
    await expect.poll(() => deliver).toBeDefined();
    router.url = "/shop/products/canvas";
    active.trigger(canvas);
    deliver({ getName: () => "late" });
    await expect.poll(() => texts("li")).toEqual(["", "canvas"]);
  });
});

it.each([
  ["an empty one", "browser", 0, { disabled: true, counter: "" }],
  ["an empty one on a Mac", "osx", 0, { disabled: false, counter: "" }],
  ["one with twelve products", "android", 12, { disabled: false, counter: "digits-2" }],
])("shows the cart: %s", (_, platform, quantity, expected) => {
  const { element } = start({ platform, quantity, device: "phone" }).show("cart-info");
  const counter = element.find(".itemCounter:not(.ng-hide)");
  expect({
    disabled: element.find("button").prop("disabled"),
    counter: /digits-\d+/.exec(counter.attr("class") ?? "")?.[0] ?? "",
  }).toEqual(expected);
});

describe("the row of categories", () => {
  it("shows those below the active one, except on the start page", async () => {
    const { active, router, show } = start();
    const { scope, texts } = show("head-category-list");
    active.trigger(posters);
    router.url = "/shop/products/posters";
    await expect.poll(() => texts(".subCategory.active")).toEqual(["posters"]);
    await expect.poll(() => texts(".categories .active .title")).toEqual(["canvas"]);
    router.url = "/shop";
    scope.$digest();
    expect(texts(".subCategory")).toEqual([]);
  });

  it("marks no category that was left before the catalogue came", async () => {
    const { active, router, show } = start();
    router.url = "/checkout/cart";
    active.trigger(posters);
    const { texts } = show("head-category-list");
    active.trigger(null);
    await expect.poll(() => texts(".title")).toContain("canvas");
    expect(texts(".active, .subCategory")).toEqual([]);
  });

  it("follows the shop's pages, where the way begins with one that the menu knows", async () => {
    const { NavPage, NavPageItem, PageNavPathItem, ProductNavPathItem, ShopNavigation } =
      qem.shopportfolio;
    const item = (id: string) => new NavPageItem("NAV_PAGE", 4, id, null, null, id);
    const page = (id: string, ...items: readonly string[]) =>
      new NavPage(id, id, items.map(item), null, {}, [new PageNavPathItem("PAGE", id, id)]);
    const pages = [page("menu", "gifts", "books"), page("gifts", "mugs"), page("mugs")];
    const navigation = new ShopNavigation(pages, "menu");
    const { active, router, show } = start({
      products: {
        isShopNavigationEnabled: true,
        getShopNavigation: async () => navigation,
        getNavTreeItems: async () => navigation.getNavTreeItems(pages[0]!, 2),
      },
    });
    const { texts } = show("head-category-list");
    router.url = "/shop/navPage;pageId=gifts";
    active.trigger(pages[1]!);
    await expect.poll(() => texts(".subCategory")).toEqual(["mugs"]);
    await expect.poll(() => texts(".categories .active .title")).toEqual(["gifts"]);

    const path = [new ProductNavPathItem("PRODUCT", "mug", 12, "")];
    active.trigger({ getNavPathItems: () => path });
    await expect.poll(() => texts(".subCategory, .categories .active")).toEqual([]);
  });
});
