import { CUSTOM_ELEMENTS_SCHEMA } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { Router } from "@angular/router";
import { expect, it, vi } from "vitest";
import { CartItemService } from "../../cart/CartItemService";
import { CartItemWorkflowService } from "../../cart/cartItemWorkflow/CartItemWorkflowService";
import { stub } from "../../testing/stub";
import { ComposerService } from "../ComposerService";
import { ThemeList } from "./ThemeList";
import { ThemeSample } from "./ThemeSample";

type Packages = Awaited<ReturnType<qem.composition.Composition["loadPackages"]>>;

function open(loadPackages: () => Promise<Packages>, states = ["composer"]) {
  const navigate = vi.fn();
  const transitions = states.map((targetState) => ({
    targetState,
    trigger: async () => targetState,
  }));
  TestBed.resetTestingModule()
    .configureTestingModule({
      providers: [
        { provide: CartItemService, useValue: { setCartItem: vi.fn() } },
        { provide: ComposerService, useValue: { setProductChanged() {} } },
        {
          provide: CartItemWorkflowService,
          useValue: { getStateTransitionsForCartItem: () => transitions },
        },
        { provide: Router, useValue: { navigate } },
      ],
    })
    .overrideComponent(ThemeList, {
      remove: { imports: [ThemeSample] },
      add: { schemas: [CUSTOM_ELEMENTS_SCHEMA] },
    });
  const fixture = TestBed.createComponent(ThemeList);
  fixture.componentRef.setInput(
    "cartItem",
    stub<qem.cart.CompositionCartItem>({
      getId: () => 7,
      getComposition: () => ({ loadPackages }),
    }),
  );
  fixture.autoDetectChanges();
  const press = async (selector: string) => {
    const getButton = () => fixture.nativeElement.querySelector(selector);
    await expect.poll(getButton).toBeTruthy();
    getButton().click();
  };
  return { navigate, press };
}

it("leads on to the editor when the themes can't be loaded", async () => {
  const { navigate, press } = open(() => Promise.reject(new Error("offline")));
  await press(".page-notice button");
  await expect.poll(() => navigate.mock.calls[0]?.[0]).toEqual(["/composer", { cartItemId: 7 }]);
});

it("opens the design that has got the theme, also where a wizard is offered", async () => {
  const theme = stub<qem.resources.Package>({
    getName: () => "Jardin",
    getResources: () => [stub<qem.resources.ResourceInfo>({})],
  });
  const selectPackage = vi.fn();
  const packages = stub<Packages>({ getOptionalPackages: () => [theme], selectPackage });
  const { navigate, press } = open(async () => packages, ["wizardWorkflowSelection", "composer"]);
  await press("li button");
  await expect.poll(() => navigate.mock.calls[0]?.[0]).toEqual(["/composer", { cartItemId: 7 }]);
  expect(selectPackage).toHaveBeenCalledWith(theme);
});
