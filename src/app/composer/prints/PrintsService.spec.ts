import { TestBed } from "@angular/core/testing";
import { beforeAll, expect, it } from "vitest";
import { CartItemService } from "../../cart/CartItemService";
import { CartService } from "../../cart/CartService";
import { createCartService, giftCard, productOf } from "../../checkout/testing/carts";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { DialogService } from "../../services/dialog/DialogService";
import { unsavedWork } from "../../services/unsavedWork";
import { useShop } from "../../testing/application";
import { stub } from "../../testing/stub";
import { VistrelXApp, vrxApp } from "../../vrx/VistrelXApp";
import { ImageSelectionService } from "../pictures/ImageSelectionService";
import { PrintsService } from "./PrintsService";

useShop();
beforeAll(() => qem.loadLateScript());

it("keeps new prints that were put aside, whatever is ordered, until the customer logs out", async () => {
  const { carts } = createCartService();
  TestBed.configureTestingModule({
    providers: [
      { provide: VistrelXApp, useValue: vrxApp },
      { provide: CartService, useValue: carts },
      {
        provide: CartItemService,
        useValue: stub<CartItemService>({ getCartItem: () => undefined }),
      },
      { provide: ConfirmService, useValue: stub<ConfirmService>({ warnOfUnsavedWork() {} }) },
      { provide: DialogService, useValue: {} },
      { provide: ImageSelectionService, useValue: {} },
    ],
  });
  const service = TestBed.inject(PrintsService);
  const { prints } = qem.prints;
  const add = (name: string) => {
    const picture = new nuvel.io.URLPicture(name, new nuvel.Dimension(3000, 2000));
    prints
      .requireFormat(1013)
      .getPrintsContainer({ paperType: "glossy" })
      .addPrintFromPicture(picture);
  };
  prints.setCart(carts.getCart());
  await prints.setProductTag("category.prints");
  add("beach.jpg");
  prints.save();
  await carts.addItem(giftCard());
  add("garden.jpg");
  service.putPrintsAside(new qem.cart.CompositionCartItem(0, productOf(1008)));

  for (const item of carts.getCart().getItems()) carts.removeItem(item.getId());
  unsavedWork.forget("ordered");
  expect(prints.isPutAside()).toBe(true);
  unsavedWork.forget("loggedOut");
  expect(prints.isPutAside()).toBe(false);
});
