import { IllegalStateError } from "@/nuvel/core/errors";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { register } from "@/nuvel/core/registry";
import { message } from "@/nuvel/core/text/messages";
import { clone } from "@/nuvel/core/values";
import type { Picture } from "@/nuvel/io/files";
import {
  type Composition,
  type CompositionRecord,
  getCompositionModel,
  loadCompositionModel,
  type Page,
  type ProductDefinition,
  renderView,
} from "../../core/composition-model";
import { log } from "../../core/log";
import { HybridPicture } from "../../io/hybrid";
import type { Product } from "../../portfolio/product";
import type { Project } from "../../project/project";
import type { CartItemRecord } from "../../records/cart";
import { ProductTag } from "../../records/catalogue";
import { SERVER_TEXT_IMAGE_PREFIX } from "../../records/pictures";
import type { OptionChoice } from "../../records/values";
import {
  CartItem,
  findProduct,
  type PrintedPicture,
  type TrackingRecord,
  type UploadedCopy,
} from "./cart-item";

const PAGE_COUNT = "pagecount";
const THUMBNAIL_SIZE = 256;

/** Notes about a design that its editor and other screens keep beside it. */
export type CompositionMetaInfo = Record<string, unknown> & { tracking?: TrackingRecord };

/** A product that was designed in the older editor. */
export class CompositionCartItem extends CartItem {
  static {
    register(this, "qem.cart.CompositionCartItem");
  }

  private composition: Composition | null = null;
  private creation: Promise<Composition> | null = null;
  /** The content of a saved project, which fills the design as soon as somebody needs it. */
  private storedPages: readonly Page[] = [];

  constructor(
    id: number,
    product: Product,
    quantity?: number,
    options?: OptionChoice | null,
    composition?: Composition | null,
    private readonly compositionMetaInfo: CompositionMetaInfo = {},
    private storageProject: Project | null = null,
    private thumbnailDataUrl: string | null = null,
    private projectName: string | null = null,
  ) {
    super(id, product, quantity, options);
    if (!composition) return;
    // An item that only borrows the design of another leaves it to that one.
    const isBorrowed = composition.getCartItem()?.getComposition() === composition;
    this.follow(composition);
    if (!isBorrowed) composition.setCartItem(this);
  }

  static override fromObject(record: CartItemRecord): CompositionCartItem {
    const { composition, compositionMetaInfo, thumbnailDataUrl, projectName } = record;
    // It would open as an empty design, and the next save would replace the customer's.
    if (record["project"]) throw new IllegalStateError("The item was designed in a newer editor");
    return new CompositionCartItem(
      Number(record.id),
      findProduct(record),
      Number(record.quantity),
      record.options,
      composition
        ? getCompositionModel().Composition.fromObject(composition as CompositionRecord)
        : null,
      (compositionMetaInfo as CompositionMetaInfo | null) ?? {},
      null,
      (thumbnailDataUrl as string | null) ?? null,
      (projectName as string | null) ?? null,
    );
  }

  hasComposition(): boolean {
    return this.composition !== null;
  }

  getComposition(): Composition | null {
    return this.composition;
  }

  setComposition(composition: Composition): void {
    const old = this.composition;
    old?.onChanged().remove(this.change, this);
    this.follow(composition);
    composition.setCartItem(this);
    if (old !== composition) old?.trigger("replace", composition);
    this.onSetComposition().trigger(composition);
    this.change();
  }

  private follow(composition: Composition): void {
    this.composition = composition;
    composition.onChanged().add(this.change, this);
  }

  onSetComposition(): ListenerList<Composition> {
    return listOf(this, "onSetComposition");
  }

  async loadComposition(): Promise<Composition> {
    return this.composition ?? this.createComposition(this.storedPages);
  }

  getStoredPages(): readonly Page[] {
    return this.storedPages;
  }

  setStoredPages(pages: readonly Page[]): void {
    this.storedPages = pages;
  }

  async loadProductDefinition(): Promise<ProductDefinition> {
    const { compositionService } = await loadCompositionModel();
    return compositionService.loadProductDefinition(this.getProductDefinitionId());
  }

  /** A design for the current options, with the content of the given pages. Calls made meanwhile share it. */
  createComposition(pages: readonly Page[] = []): Promise<Composition> {
    this.creation ??= this.buildComposition()
      .then((composition) => {
        composition.getPages().forEach((page, i) => {
          const source = pages[i];
          if (!source) return;
          page.setLayerElements(source.getLayers());
          page.setBackground(source.getBackground());
        });
        this.setComposition(composition);
        this.trigger("compositionCreated");
        this.off("compositionCreated");
        return composition;
      })
      .finally(() => {
        this.creation = null;
      });
    return this.creation;
  }

  /** Puts the present content into a design for the current options. */
  async convertComposition(): Promise<Composition> {
    const old = this.composition;
    if (!old) return this.loadComposition();
    const composition = await this.buildComposition();
    composition.setSelectedPackageUris(old.getSelectedPackageUris());
    composition.fillPages(old.getPages(), true);
    this.setComposition(composition);
    return composition;
  }

  private async buildComposition(): Promise<Composition> {
    const definition = await this.loadProductDefinition();
    const counts = this.hasOption(PAGE_COUNT) ? this.getValidOptionValues(PAGE_COUNT) : [];
    const minimum = counts.length > 1 ? counts[0]!.getId() : null;
    const id = this.getProductDefinitionId();
    return definition.createComposition(id, this.getOptions(), minimum);
  }

  /** Stops an order of a design that no longer fits its options. The definition must have been loaded. */
  validate(): void {
    const id = this.getProductDefinitionId();
    const definition = getCompositionModel().compositionService.getProductDefinition(id);
    const expected = definition.createComposition(id, this.getOptions()).countViews();
    const actual = this.composition?.countViews();
    if (actual === undefined || actual === expected) return;
    const text =
      "CartItem with invalid state: " +
      `expected number of views in composition [${expected}] is not the same as ` +
      `actual number of views [${actual}], pagecount=${this.getOptions()[PAGE_COUNT]}`;
    log("VRX_1457", "error", text);
    window.alert(message("qem.error.cartItemUploadInvalidProjectState"));
    throw new IllegalStateError(text);
  }

  getCompositionMetaInfo(): CompositionMetaInfo {
    return this.compositionMetaInfo;
  }

  override getTrackingRecord(): TrackingRecord | null {
    return this.compositionMetaInfo.tracking ?? null;
  }

  protected override setTrackingRecord(record: TrackingRecord): void {
    this.compositionMetaInfo.tracking = record;
  }

  getStorageProject(): Project | null {
    return this.storageProject;
  }

  setStorageProject(project: Project | null): void {
    this.storageProject = project;
    this.projectName = project?.getName() ?? null;
  }

  getProjectName(): string | null {
    return this.projectName;
  }

  getThumbnailDataUrl(): string | null {
    return this.thumbnailDataUrl;
  }

  async updateThumbnail(size = THUMBNAIL_SIZE): Promise<void> {
    if (!this.composition) return;
    const view = this.composition.getView(0);
    this.thumbnailDataUrl = await renderView(view, size, "image/png");
  }

  override getPictures(): readonly Picture[] {
    return this.composition?.getPictures() ?? [];
  }

  override getUploadedCopies(): readonly UploadedCopy[] {
    const texts = (this.composition?.getTextElements() ?? []).flatMap((element) => {
      const id = element.getTextImageId();
      const isUploaded = id?.startsWith(SERVER_TEXT_IMAGE_PREFIX);
      return id && isUploaded ? [{ id, forget: () => element.resetUpload() }] : [];
    });
    return [...super.getUploadedCopies(), ...texts];
  }

  /** Whether the device has the picture, be there a copy on the server or not. */
  hasLocalPicture(picture: Picture): boolean {
    return HybridPicture.getInitialOf(picture).isLocal();
  }

  override sharePictures(known: Map<string, Picture>): void {
    for (const element of this.composition?.getPictureElements() ?? []) {
      const picture = element.getPicture();
      if (!(picture instanceof HybridPicture)) continue;
      const first = known.get(picture.getId());
      if (!first) known.set(picture.getId(), picture);
      else if (first !== picture) element.setPicture(first, true);
    }
  }

  /** All sizes are turned as the picture lies in its file. */
  protected override getPrintedPictures(): readonly PrintedPicture[] {
    return (this.composition?.getPictureElements() ?? []).flatMap((element) => {
      const picture = element.getPicture();
      if (!picture) return [];
      const page = element.getPage();
      return {
        picture,
        part: element.getEffectiveCropping(null).getSize(),
        area: element.getContentFrame(null),
        page: page && element.turnToContent(page.getSize()),
      };
    });
  }

  override clone(): CompositionCartItem {
    const copy = new CompositionCartItem(
      this.getId(),
      this.getProduct(),
      this.getQuantity(),
      this.getOptions(),
      this.composition?.clone(),
      clone(this.compositionMetaInfo, true),
      null,
      this.thumbnailDataUrl,
      this.projectName,
    );
    copy.storedPages = this.storedPages;
    copy.replaces = this.replaces;
    copy.storageProject = this.storageProject?.copyFor(copy) ?? null;
    return copy;
  }

  override toObject(): CartItemRecord {
    return {
      ...super.toObject(),
      ...(this.composition && { composition: this.composition.toObject() }),
      compositionMetaInfo: this.compositionMetaInfo,
      ...(this.thumbnailDataUrl && { thumbnailDataUrl: this.thumbnailDataUrl }),
      ...(this.projectName && { projectName: this.projectName }),
    };
  }
}

CartItem.register((record, product) => {
  const isOlder =
    product.hasTag(ProductTag.COMPOSITION_PRODUCT) && !product.hasTag(ProductTag.TENZO_PRODUCT);
  return isOlder ? CompositionCartItem.fromObject(record) : null;
});
