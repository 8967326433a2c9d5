/*
 * Importing this module registers three functions with the composition code, which can then ask
 * for images without importing a loader itself. Each awaits its loader's module, which later calls
 * reuse, and passes its arguments on to loadImage().
 */
import { setDesignImages } from "../../composition/images";
import type { Page } from "../../composition/Page";
import type { View2D } from "../../model/View2D";

// Each loader arrives when the first image is asked for.
setDesignImages({
  async loadPage(page, options) {
    const { PageImageLoader } = await import("./PageImageLoader");
    return PageImageLoader.loadImage(page, options);
  },
  async loadView(view: View2D, options) {
    const { ViewImageLoader } = await import("./ViewImageLoader");
    return ViewImageLoader.loadImage(view, options);
  },
  async loadLayout(layout, pageOrView: Page | View2D, options) {
    const { PageLayoutImageLoader } = await import("./PageLayoutImageLoader");
    return PageLayoutImageLoader.loadImage(layout, pageOrView, options);
  },
});
