import { createComponent, setBackgroundImage } from "../elements";
import { OptionSelector, type SelectorArguments } from "./option-selector";
import type { SelectorEntry } from "./selector-entry";

type Component = nuvel.ui.Component;
type Dimension = nuvel.Dimension;
type ProductOptionValue = qem.portfolio.ProductOptionValue;

const IMAGE_SIZE = 256;

/** The values as tiles with their pictures, in a carousel. */
export class ListOptionSelector extends OptionSelector {
  static {
    nuvel.register(this, "qem.portfolio.ui.ListOptionSelector");
  }

  private readonly carousel = new nuvel.ui.Carousel();
  /** What live lists have composed, by value id. Here, because this constructor already shows the tiles. */
  protected readonly imageCache = new Map<string, Promise<string>>();

  constructor(...args: SelectorArguments) {
    super(...args);
    this.appendHeading();
    this.append(this.carousel);
    this.updateBackground();
    // A finger must still be able to scroll the carousel.
    this.onPointerDown().add(nuvel.ui.events.PointerEvent.PREVENT_AND_STOP_MOUSE);
    this.onResize().add(this.update, this);
    this.update();
  }

  update(): void {
    const { carousel } = this;
    const hadFocus = carousel.container.contains(document.activeElement);
    const entries = this.getSelectorEntries();
    const largest = nuvel.Dimension.max(
      new nuvel.Dimension(0, 0),
      ...entries.map((entry) => entry.getProductSize()),
    );
    const position = carousel.getScrollX();
    carousel.empty();
    for (const entry of entries) carousel.append(this.createTile(entry, largest));
    carousel.setScrollX(position);
    const selected = carousel.getChild("li", "selected")?.scrollIntoView();
    if (hadFocus) selected?.getFirstChild()?.focus();
  }

  setValueImage(
    image: Component,
    value: ProductOptionValue,
    _size: Dimension,
    _maxSize: Dimension,
  ): void {
    const resource = value.getPresentationImage()?.getResource();
    if (!(resource instanceof qem.presentation.PresentationImage)) {
      this.showMissing(image, "image", value);
      return;
    }
    reserveRoom(image, resource.getMaxSize());
    setBackgroundImage(image, qem.presentation.getImageUrl(resource.getUrl(), IMAGE_SIZE));
    image.getParent()?.removeClass("loading");
  }

  protected showMissing(image: Component, what: string, value: ProductOptionValue): void {
    const name = `${this.option.getId()}/${value.getId()}`;
    console.error(`No presentation ${what} found for option value ${name}`);
    reserveRoom(image, new nuvel.Dimension(1, 1));
    image.getParent()?.removeClass("loading").addClass("error");
  }

  private updateBackground(): void {
    const background = this.option.getViewBackground()?.getResource();
    if (background instanceof qem.presentation.PresentationViewBackground) {
      setBackgroundImage(this.carousel, qem.presentation.getImageUrl(background.getUrl(), 1024));
    }
  }

  private createTile(entry: SelectorEntry, largest: Dimension): Component {
    const value = entry.getValue();
    const isSelected = value.getId() === this.getCurrentValueId();
    const heading = createComponent("h3", "", value.getName());
    if (!this.hideDeltaPrices) {
      heading.append(createComponent("span", "delta-price", entry.getPriceDeltaString()));
    }
    const image = createComponent("div", "image");
    const button = createComponent("button")
      .append(heading)
      .append(createComponent("div", "image-container loading").append(image))
      .append(createComponent("p"));
    button.element.setAttribute("type", "button");
    button.element.setAttribute("aria-pressed", String(isSelected));
    button.element.addEventListener("click", () => this.select(value.getId()));
    this.setValueImage(image, value, entry.getProductSize(), largest);
    return createComponent("li").toggleClass("selected", isSelected).append(button);
  }
}

/** Each tile shows the customer's own design on the product. */
export class LiveListOptionSelector extends ListOptionSelector {
  static {
    nuvel.register(this, "qem.portfolio.ui.LiveListOptionSelector");
  }

  override setValueImage(
    image: Component,
    value: ProductOptionValue,
    size: Dimension,
    _maxSize: Dimension,
  ): void {
    const stencil = value.getPresentationStencil(size)?.getResource();
    if (!(stencil instanceof qem.presentation.PresentationStencil)) {
      this.showMissing(image, "stencil", value);
      return;
    }
    reserveRoom(image, stencil.getViewportSize());
    this.getImage(stencil, value).then(
      (source) => {
        if (image.isDestroyed()) return;
        setBackgroundImage(image, source);
        image.getParent()?.removeClass("loading");
      },
      (error) => {
        console.error(`Unable to show the design with option value ${value.getId()}:`, error);
        if (!image.isDestroyed()) image.getParent()?.removeClass("loading").addClass("error");
      },
    );
  }

  private getImage(
    stencil: qem.presentation.PresentationStencil,
    value: ProductOptionValue,
  ): Promise<string> {
    const source =
      this.imageCache.get(value.getId()) ??
      this.createPage(value)
        .then((page) => stencil.createImage(page, IMAGE_SIZE))
        .then((image) => image.getSource());
    this.imageCache.set(value.getId(), source);
    return source;
  }

  /** The first page of the design as the value would make it; null leaves the stencil blank. */
  private async createPage(value: ProductOptionValue) {
    const { cartItem } = this;
    if (!(cartItem instanceof qem.cart.CompositionCartItem && cartItem.hasComposition())) {
      return null;
    }
    const copy = cartItem.clone();
    copy.setOptionValue(this.option, value);
    return (await copy.convertComposition()).getPages()[0] ?? null;
  }
}

/** The pictures are as large, beside each other, as the products. */
export class SizeListOptionSelector extends ListOptionSelector {
  static {
    nuvel.register(this, "qem.portfolio.ui.SizeListOptionSelector");
  }

  override setValueImage(...args: Parameters<ListOptionSelector["setValueImage"]>): void {
    super.setValueImage(...args);
    scaleToProduct(...args);
  }
}

export class LiveSizeListOptionSelector extends LiveListOptionSelector {
  static {
    nuvel.register(this, "qem.portfolio.ui.LiveSizeListOptionSelector");
  }

  override setValueImage(...args: Parameters<ListOptionSelector["setValueImage"]>): void {
    super.setValueImage(...args);
    scaleToProduct(...args);
  }
}

/** The selector with pictures for a type; undefined for the other types. */
export function findListSelector(type: string): typeof ListOptionSelector | undefined {
  const selectors: Readonly<Record<string, typeof ListOptionSelector>> = {
    LIST: ListOptionSelector,
    LIVE_LIST: LiveListOptionSelector,
    SIZE_LIST: SizeListOptionSelector,
    LIVE_SIZE_LIST: LiveSizeListOptionSelector,
  };
  return Object.hasOwn(selectors, type) ? selectors[type] : undefined;
}

function reserveRoom(image: Component, shape: Dimension): void {
  const percent = Math.round((100 * shape.getHeight()) / shape.getWidth());
  image.element.parentElement?.style.setProperty("padding-bottom", `${percent}%`);
}

function scaleToProduct(image: Component, _: unknown, size: Dimension, largest: Dimension): void {
  image.element.style.scale = String(size.getMaximum() / largest.getMaximum());
}
