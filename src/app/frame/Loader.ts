import type { LoaderService, LoaderState } from "../services/LoaderService";
import { component, inject } from "../utils/bridge/marks";

/** Covers the screen while the user has to wait. */
@component({
  template: `
    <div class="content" role="status">
      <span class="message"></span>
      <div class="bounce first"></div>
      <div class="bounce second"></div>
      <div class="bounce third"></div>
    </div>
  `,
})
@inject("$element", "LoaderService")
export class Loader {
  constructor(
    private readonly element: JQuery,
    loader: Pick<LoaderService, "loaderListener">,
  ) {
    element.addClass("loader hidden");
    loader.loaderListener.add(this.displayListener, this);
  }

  displayListener({ show, message }: LoaderState): void {
    this.element.toggleClass("visible", show).toggleClass("hidden", !show);
    if (!show) return;
    const text = message || nuvel.message("app.loading.defaultMessage");
    this.element.find(".message").text(text);
  }
}
