import type { Provider } from "@angular/core";
import { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { CartItemService } from "../../cart/CartItemService";
import { ProjectService } from "../../project/ProjectService";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { DialogService } from "../../services/dialog/DialogService";
import { stub } from "../../testing/stub";

/** A new item of a product of the sample shop; needs `useShop`. */
export function createItem(productId: number): CompositionCartItem {
  const { portfolio } = qem.portfolio;
  return new CompositionCartItem(
    0,
    portfolio.getProductWithFallbackToGroupIdAndOptions(productId, null, {}),
  );
}

/** Lets `Composer3Service` be created, for tests that open no dialog and save nothing. */
export const idleNeighbours: Provider[] = [
  CartItemService,
  ConfirmService,
  DialogService,
  ProjectService,
].map((provide) => ({ provide, useValue: stub({}) }));
