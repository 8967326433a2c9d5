import { TestBed } from "@angular/core/testing";
import { convertToParamMap, Router } from "@angular/router";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { ProductService } from "../catalogue/ProductService";
import { createCartService, productOf } from "../checkout/testing/carts";
import { DeviceStatusService } from "../services/device/DeviceStatusService";
import { useShop } from "../testing/application";
import { stub } from "../testing/stub";
import { UpdateService } from "../update/UpdateService";
import { VistrelXApp, vrxApp } from "../vrx/VistrelXApp";
import { CartItemService } from "./CartItemService";
import { CartService } from "./CartService";
import { CartItemWorkflowService } from "./cartItemWorkflow/CartItemWorkflowService";
import { compositionOf } from "./cartItemWorkflow/Hooks";
import { StateTransition } from "./cartItemWorkflow/StateTransition";

const [puzzle, collage, olderBook, greetingCard, placemat, prints] = [
  1004, 1006, 1008, 1011, 1012, 1013,
];

useShop({ operator: { id: "99600055", locale: "fr_FR", country: "FR" } });

nuvel.fontRegistry.registerWebFont("Roboto");
nuvel.fontRegistry.setDefaultFontName("Roboto");

const router = { navigate: vi.fn(), navigateByUrl: vi.fn(), currentNavigation: () => null };
let carts: CartService;
let items: CartItemService;
let workflows: CartItemWorkflowService;

beforeEach(() => {
  vi.clearAllMocks();
  ({ carts } = createCartService());
  const products = stub<ProductService>({
    getProduct: async (id) => productOf(id),
    isLoaded: () => false,
    filterCategoryList: () => [],
    isListed: () => true,
  });
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: VistrelXApp, useValue: vrxApp },
      { provide: Router, useValue: router },
      { provide: CartService, useValue: carts },
      { provide: ProductService, useValue: products },
      { provide: UpdateService, useValue: { onUpdateApplied: () => new nuvel.ListenerList() } },
      {
        provide: DeviceStatusService,
        useValue: { addOnlineListener() {}, getDeviceOnline: () => true },
      },
    ],
  });
  items = TestBed.inject(CartItemService);
  workflows = TestBed.inject(CartItemWorkflowService);
});

const route = (parameters: Record<string, string | number>) => ({
  paramMap: convertToParamMap(
    Object.fromEntries(Object.entries(parameters).map(([name, value]) => [name, String(value)])),
  ),
});

describe("the item of a newer editor's route", () => {
  it("is new, with its options and a place for a photo; from the cart it comes as a copy", async () => {
    const productOptions = '{"pieces":"500"}';
    const item = await items.getCartItemForActivatedRoute(
      route({ cartItemId: 0, productId: puzzle, productOptions }),
    );
    expect(item.getOptions()).toMatchObject({ pieces: "500" });
    expect(item.getPictureElements()).toHaveLength(1);

    const stored = await carts.addItem(item);
    const reopened = await items.getCartItemForActivatedRoute(
      route({ cartItemId: stored.getId(), productId: placemat, productOptions: "{" }),
    );
    expect(reopened).not.toBe(stored);
    expect([reopened.getId(), reopened.getOptions()]).toEqual([
      stored.getId(),
      stored.getOptions(),
    ]);
  });

  it("doesn't count as changed while it is new", async () => {
    const project = await (await items.createCompositionCartItem(puzzle)).getProject();
    expect(project.getLastModified()).toBe(0);
  });

  it("leads to the start page when there is none", async () => {
    await expect(items.getCartItemForActivatedRoute(route({}))).rejects.toThrow(
      "Failed to find cartItem",
    );
    expect(router.navigateByUrl).toHaveBeenCalledWith("/", { replaceUrl: true });
  });
});

describe("the item of an older editor's route", () => {
  it("is the row that the customer edits, whichever item was current", async () => {
    for (const productId of [collage, placemat]) {
      await carts.addItem((await items.getLegacyCartItemForActivatedRoute(route({ productId })))!);
    }
    const [row] = carts.getCartProducts();
    await items.editCartItem(row);
    const parameters = { cartItemId: 1, denyApplyFirstLayout: true };
    expect(router.navigate).toHaveBeenCalledWith(["/editorSelector", parameters], {
      skipLocationChange: true,
    });

    const item = await items.getLegacyCartItemForActivatedRoute(route({ cartItemId: 1 }));
    expect([item?.getId(), item?.getProduct().getId(), item?.hasComposition()]).toEqual([
      1,
      collage,
      true,
    ]);
    expect(item).not.toBe(row.getCartItem());

    items.removeCartItem();
    await expect(items.getLegacyCartItemForEditor(0)).rejects.toThrow("suitable Cart Item");
    expect(await items.getLegacyCartItemForEditor(99)).toBeUndefined();
  });

  it("is never one of the newer editors", async () => {
    await expect(
      items.getLegacyCartItemForActivatedRoute(route({ productId: puzzle })),
    ).rejects.toThrow("Cross-editor");
    expect(router.navigateByUrl).toHaveBeenCalledWith("/", { replaceUrl: true });
  });

  it("is none for prints, which open in their category", async () => {
    await items.editCartItem(new qem.cart.CartItem(4, productOf(prints)));
    expect(router.navigate).toHaveBeenCalledWith(["/printsClient", { category: "prints" }]);
  });
});

describe("the road from a product to the cart", () => {
  it.each([
    ["productDetails", olderBook, ["wizardWorkflowSelection", "composer"]],
    ["productDetails.options", placemat, ["composer"]],
    ["productDetails", greetingCard, ["themeWizard", "composer", "greetings"]],
    ["product", placemat, []],
    ["composer", olderBook, ["cart"]],
  ])("goes from %s with product %i to %j", (state, productId, expected) => {
    workflows.addStateTransition(
      new StateTransition("productDetails", "greetings", "category.pk_cards"),
    );
    const found = workflows.getStateTransitionsForCartItem(
      state,
      new qem.cart.CartItem(0, productOf(productId)),
    );
    expect(found.map(({ targetState }) => targetState)).toEqual(expected);
  });

  it("gives an older item its design, and leaves it one theme where the theme asks for that", async () => {
    const item = new qem.cart.CompositionCartItem(0, productOf(olderBook));
    const [transition] = workflows.getStateTransitionsForCartItem("photobookWizard", item);
    expect(await transition.trigger(item)).toBe("composer");

    const packages = await compositionOf(item)!.loadPackages();
    const [theme, ...others] = packages.optionalPackages;
    expect(others).not.toEqual([]);
    // The theme stays selected although the layout isn't there.
    await workflows.applyLayoutToCartItem(item, theme.getUri(), "no such layout");
    workflows.registerThemeWorkflows({ [theme.getUri()]: ["LOCK_THEME"] });
    await transition.trigger(item);
    await expect.poll(() => packages.optionalPackages).toEqual([theme]);
  });
});
