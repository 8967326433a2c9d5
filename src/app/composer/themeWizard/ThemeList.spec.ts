import { TestBed } from "@angular/core/testing";
import { Router } from "@angular/router";
import { expect, it, vi } from "vitest";
import { CartItemService } from "../../cart/CartItemService";
import { CartItemWorkflowService } from "../../cart/cartItemWorkflow/CartItemWorkflowService";
import { stub } from "../../testing/stub";
import { ComposerService } from "../ComposerService";
import { ThemeList } from "./ThemeList";

it("leads on to the editor when the themes can't be loaded", async () => {
  const navigate = vi.fn();
  const trigger = async () => "composer";
  TestBed.configureTestingModule({
    providers: [
      { provide: CartItemService, useValue: { setCartItem: vi.fn() } },
      { provide: ComposerService, useValue: {} },
      {
        provide: CartItemWorkflowService,
        useValue: { getStateTransitionsForCartItem: () => [{ trigger }] },
      },
      { provide: Router, useValue: { navigate } },
    ],
  });
  const fixture = TestBed.createComponent(ThemeList);
  fixture.autoDetectChanges();
  fixture.componentRef.setInput(
    "cartItem",
    stub<qem.cart.CompositionCartItem>({
      getId: () => 7,
      getComposition: () => ({ loadPackages: () => Promise.reject(new Error("offline")) }),
    }),
  );
  const getButton = () => fixture.nativeElement.querySelector(".page-notice button");
  await expect.poll(getButton).toBeTruthy();
  getButton().click();
  await expect.poll(() => navigate.mock.calls).toEqual([[["/composer", { cartItemId: 7 }]]]);
});
