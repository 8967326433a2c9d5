import { GlobalModule } from "../../utils/bridge/GlobalModule";
import { inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

/** In pixels. */
const MIN_ITEM_WIDTH = 128;

/** Shows the design as it will be printed, page by page. */
@inject("$element", "$scope", "vrxApp")
export class ProductPreviewDialogController {
  readonly multiPageProduct: boolean;
  readonly productViewer: qem.composer.Viewer;

  constructor(
    element: JQuery,
    scope: angular.IScope & { cartItem: qem.cart.CompositionCartItem },
    vrxApp: Pick<VistrelXApp, "device">,
  ) {
    this.multiPageProduct = (scope.cartItem.getComposition()?.getPageCount() ?? 0) > 1;
    const viewer = new qem.composer.Viewer(element.find(".product-viewer")[0]);
    viewer.setCartItem(scope.cartItem);
    this.productViewer = viewer;

    // A list that nobody sees would still draw every page.
    const strip = element.find(".product-view-list");
    const hasStrip = this.multiPageProduct && vrxApp.device === "desktop";
    const list = hasStrip ? createViewList(strip[0], viewer) : null;
    if (!list) strip.remove();

    scope.$on("$destroy", () => {
      for (const widget of [list, viewer]) if (!widget?.isDestroyed()) widget?.destroy();
    });
  }
}

function createViewList(
  element: HTMLElement,
  viewer: qem.composer.Viewer,
): qem.composition.ViewList {
  const list = new qem.composition.ViewList(element);
  list.setOrientation(nuvel.Orientation.HORIZONTAL);
  list.setMinItemWidth(MIN_ITEM_WIDTH);
  list.setViewProvider(viewer);
  list.setCompositionProvider(viewer);
  return list;
}

GlobalModule.controller("ProductPreviewDialog", ProductPreviewDialogController);
