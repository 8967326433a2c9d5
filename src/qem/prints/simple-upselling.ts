import { Arranger } from "../arvix/arranger";
import { PAGE_COUNT } from "../composition/model/page-count";
import type { Prints } from "./model/prints";

type CompositionCartItem = qem.cart.CompositionCartItem;

const NO_PRODUCT = -1;

/** The offer of a booklet in the place of prints, with one of their pictures on each page. */
export class SimpleUpselling {
  static {
    nuvel.register(this, "qem.prints.SimpleUpselling");
  }

  static readonly PAGECOUNT_OPTION = PAGE_COUNT;

  private readonly config = nuvel.config.getSubConfig("qem.prints.SimpleUpselling");
  /** Each once, however often it is printed. */
  private readonly pictures: readonly nuvel.io.Picture[];
  private minPageCount = 0;
  private maxPageCount = 0;
  private cartItem: CompositionCartItem | null = null;

  constructor(private readonly prints: Prints) {
    const pictures = prints.getAllPrints().map((print) => print.getPicture());
    this.pictures = [...new Map(pictures.map((each) => [each.getId(), each])).values()];
  }

  getPrints(): Prints {
    return this.prints;
  }

  /** Null until `init` has found that the offer can be made. */
  getUpsellCartItem(): CompositionCartItem | null {
    return this.cartItem;
  }

  /** Resolves with whether the offer can be made: more copies than it has pages are wanted as prints. */
  async init(): Promise<boolean> {
    const [count, quantity] = [this.pictures.length, this.prints.getTotalQuantity()];
    if (!this.config.getBoolean("active", false)) return false;
    const productId = this.config.getInt("upsellingProductId", NO_PRODUCT);
    if (productId === NO_PRODUCT) {
      throw new nuvel.ConfigurationError("No upselling product id defined");
    }
    const item = await this.createCartItem(productId);
    if (count < this.minPageCount || quantity > this.maxPageCount) {
      console.log("Upselling isn't possible", quantity, this.minPageCount, this.maxPageCount);
      return false;
    }
    this.cartItem = item;
    return true;
  }

  /** With enough pages for all pictures. */
  async createCartItem(productId: number): Promise<CompositionCartItem> {
    const product = await qem.portfolio.portfolio.loadProduct(productId);
    if (!product.hasOption(PAGE_COUNT)) {
      throw new nuvel.ConfigurationError("The upselling product has no pagecount options");
    }
    const item = new qem.cart.CompositionCartItem(0, product);
    const values = item.getValidOptionValues(PAGE_COUNT);
    const counts = values.map((value) => Number(value.getId()));
    if (counts.length === 0) throw new nuvel.IllegalStateError("No page count step defined");
    this.minPageCount = Math.min(...counts);
    this.maxPageCount = Math.max(...counts);
    const fitting = values[counts.findIndex((count) => count >= this.pictures.length)];
    if (!fitting) throw new nuvel.IllegalStateError("No valid page count step found");
    item.setOptionValue(PAGE_COUNT, fitting);
    return item;
  }

  async fillUpsellCartItem(): Promise<CompositionCartItem> {
    const item = this.cartItem;
    if (!item) throw new nuvel.IllegalStateError("No booklet is on offer");
    await qem.cart.loadDesignModel(item.getProduct());
    await Arranger.createQuickfold(item, this.pictures);
    const prints = this.prints.getAllPhotoCartItems();
    for (const element of item.getComposition()?.getPictureElements() ?? []) {
      const print = prints.find(
        (each) => each.getPicture().getId() === element.getPicture()?.getId(),
      );
      if (!print) continue;
      element.setFilters(print.getFilters());
      const part = print.getCropping()?.toRectangle(print.getPicture().getDimension());
      if (part) element.setCropping(element.coverPart(part));
    }
    return item;
  }
}
