import { Subject } from "rxjs";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import { StorageListenerList } from "../../utils/StorageListenerList";
import "../../shared/filters/filters";
import "../../services/platform/ExternalLink";
import "../../templates";
import { SideNavigationService } from "../../services/SideNavigationService";
import { canvas, category, posters } from "../testing/categories";
import "./SideNavigation";

const books = category("books");

let element: JQuery | undefined;

function showMenu({
  legal = {},
  externalRegisterUrl = "",
  needsEmbeddedRegistration = false,
  operationMode = "online",
}: {
  readonly legal?: Readonly<Record<string, unknown>>;
  readonly externalRegisterUrl?: string;
  readonly needsEmbeddedRegistration?: boolean;
  readonly operationMode?: string;
} = {}) {
  const loggedIn = new StorageListenerList<boolean>(false);
  const activeCategory = new StorageListenerList<object | null>(null);
  const found = new nuvel.ListenerList<unknown>();
  const applied = new nuvel.ListenerList<unknown>();
  const router = { navigateByUrl: vi.fn() };
  const navigation = new SideNavigationService();
  const products = {
    isShopNavigationEnabled: false,
    getCategories: vi.fn(async () => [books, canvas]),
    getCategorySubtree: (searched: object) => (searched === posters ? [canvas, posters] : []),
    onCategoryChanged: () => activeCategory,
  };
  const users = {
    showUserRegistration: true,
    externalRegisterUrl,
    loggedInListenerList: loggedIn,
    openSession: async () => undefined,
    getSessionStatus: () => false,
    leaveAccount: vi.fn(async () => true),
  };
  const branding: Readonly<Record<string, unknown>> = { enableCookieConsent: false, ...legal };
  const { compile } = startOlderFramework({
    vrxApp: {
      runtime: "browser",
      buildType: "release",
      preferences: { operationMode },
      isProjectStorageDisabled: () => false,
      getBrandingValue: ([group, key]: string[], standard: unknown) =>
        (group === "legal" && branding[key!]) ?? standard,
    },
    Router: router,
    SideNavigationService: navigation,
    ProductService: products,
    UserService: users,
    EmbeddedRegistration: { isRequired: () => needsEmbeddedRegistration, open: vi.fn() },
    UpdateService: { waitForUpdate: () => found, onUpdateApplied: () => applied },
    DialogService: {},
    ToasterService: { showSimpleToast: vi.fn() },
    FirebaseAnalyticsService: { firebaseAvailable: false, onFirebaseInit$: new Subject() },
  });
  const page = compile(
    "<div><side-navigation></side-navigation><main><button>Menu</button></main></div>",
  );
  element = page.element;
  const toggle = element.find("main button")[0]!;
  toggle.focus();
  navigation.toggleSideNavigation();
  const entries = () => element!.find("nav :is(a, button)").toArray();
  const group = (title: string) =>
    element!
      .find("h2")
      .filter((_, heading) => heading.textContent === `???app.sideNavigation.${title}.title???`)
      .next()
      .find("a, button")
      .toArray()
      .map((entry) =>
        entry.textContent!.trim().replace(/^\?+app\.sideNavigation\.|\.text\?+$/g, ""),
      );
  const choose = (text: string) =>
    entries()
      .find((entry) => entry.textContent!.includes(text))!
      .click();
  return {
    ...{ ...page, navigation, router, users, products, loggedIn, activeCategory, found, applied },
    ...{ group, choose, toggle },
  };
}

afterEach(() => {
  angular.element(element!).children().scope().$destroy();
  element!.remove();
});

describe("the open menu", () => {
  let menu: ReturnType<typeof showMenu>;

  beforeEach(() => {
    menu = showMenu();
  });

  it("takes the focus from the screen below it", () => {
    expect(document.activeElement?.textContent).toContain("app.sideNavigation.home");
    menu.toggle.focus();
    expect(document.activeElement).not.toBe(menu.toggle);
  });

  it.each<[string, () => void]>([
    ["Escape", () => window.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" }))],
    ["a tap beside it", () => menu.element.find(".exit-off-canvas")[0].click()],
    ["any navigation", () => nuvel.ui.layers.leave("leave")],
    ["a choice", () => menu.choose("app.sideNavigation.basket")],
  ])("closes on %s and gives the focus back", (_, act) => {
    act();
    expect([menu.navigation.isOpen, document.activeElement]).toEqual([false, menu.toggle]);
  });

  it("stays open when the customer could not be logged out", async () => {
    menu.loggedIn.trigger(true);
    menu.scope.$digest();
    menu.users.leaveAccount.mockResolvedValue(false);
    menu.choose("app.sideNavigation.logout");
    await menu.users.leaveAccount.mock.results[0]!.value;
    expect(menu.navigation.isOpen).toBe(true);
  });
});

it.each<[string, Parameters<typeof showMenu>[0], readonly string[], readonly string[]]>([
  ["the application", {}, ["login", "register"], ["logout", "userData"]],
  [
    "the retailer's page",
    { externalRegisterUrl: "https://shop.example" },
    ["login", "register"],
    ["logout"],
  ],
  [
    "a page inside",
    { needsEmbeddedRegistration: true },
    ["login", "register"],
    ["logout", "userData"],
  ],
])("with registration by %s the menu follows the login", (_, options, before, after) => {
  const menu = showMenu(options);
  expect(menu.group("checkout")).toEqual(["project", "basket", ...before]);
  menu.loggedIn.trigger(true);
  menu.scope.$digest();
  expect(menu.group("checkout")).toEqual(["project", "basket", ...after]);
});

it("offers a found update until it is applied, and then loads the new products", async () => {
  const menu = showMenu({ operationMode: "offline" });
  const offered = () => {
    menu.scope.$digest();
    return menu.group("checkout").at(-1);
  };
  expect(offered()).toBe("searchUpdate");
  menu.found.trigger(false);
  expect(offered()).toBe("searchUpdate");
  menu.found.trigger({});
  expect(offered()).toBe("updateAvailable");

  menu.products.getCategories.mockResolvedValue([canvas]);
  menu.applied.trigger({});
  expect(offered()).toBe("searchUpdate");
  await expect.poll(() => menu.group("products")).toEqual(["canvas", "posters"]);
});

it("lists entries that lead to the same place", async () => {
  const menu = showMenu();
  const offers = category("offers", category("posters"), category("posters"));
  menu.products.getCategories.mockResolvedValue([offers]);
  menu.applied.trigger({});
  await expect.poll(() => menu.group("products")).toEqual(["offers", "posters", "posters"]);
});

it("unfolds the category that the customer is in", async () => {
  const menu = showMenu();
  const classOfCanvas = () =>
    menu.element
      .find("button:contains(canvas)")
      .attr("class")
      ?.replace(/\bng-\S+/g, "")
      .trim();
  await expect.poll(classOfCanvas).toBe("arrowRight");
  menu.activeCategory.trigger(posters);
  await expect.poll(classOfCanvas).toBe("arrowDown");
  menu.activeCategory.trigger(null);
  menu.scope.$digest();
  expect(classOfCanvas()).toBe("arrowDown");
});
