/*
 * Wraps an img element and reports whether a source could be loaded. setSource hands the outcome
 * to callbacks, and preload turns these into a promise for a new image.
 */
import { loadImage } from "../../core/html";
import { register } from "../../core/registry";
import { Component } from "../component";
import { registerElementClass } from "../element-classes";

/** Published as `nuvel.ui.Image`. */
export class UiImage extends Component {
  static {
    register(this, "nuvel.ui.Image");
    registerElementClass("IMG", this);
  }

  /**
   * Narrows the type only; a real field here would overwrite the element that the base class has
   * set.
   */
  declare readonly element: HTMLImageElement;

  protected override createElement(): HTMLElement {
    return document.createElement("img");
  }

  getSource(): string {
    // The attribute holds the address as it was given, while the src property would make it
    // absolute and break the comparison in setSource.
    return this.element.getAttribute("src") ?? "";
  }

  /** The callbacks are not called when another source has been set meanwhile. */
  setSource(
    url: string,
    onLoad?: ((image: this) => unknown) | null,
    onError?: ((error: unknown) => unknown) | null,
  ): this {
    if (!onLoad && !onError) {
      this.element.src = url;
      return this;
    }
    // Asked when loading ends, not when it starts, as the image may by then be destroyed or have
    // another source.
    const isCurrent = () => !this.isDestroyed() && this.getSource() === url;
    loadImage(this.element, url).then(
      () => isCurrent() && onLoad?.(this),
      (error) => isCurrent() && onError?.(error),
    );
    return this;
  }

  /** "anonymous" or "use-credentials"; null for pictures whose pixels nobody reads. */
  setCrossOrigin(mode: string | null): this {
    this.element.crossOrigin = mode;
    return this;
  }

  static preload(url: string, crossOrigin: string | null = null): Promise<UiImage> {
    return new Promise((resolve, reject) => {
      // The mode is set before the source because it applies to the request that setting the
      // source starts.
      new UiImage().setCrossOrigin(crossOrigin).setSource(url, resolve, reject);
    });
  }
}
