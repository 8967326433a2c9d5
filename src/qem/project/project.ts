import { register } from "@/nuvel/core/registry";
import {
  CartItem,
  CompositionCartItem,
  isStorageProjectCartItem,
  prepareItems,
} from "../cart/items";
import type { CompositionMetaInfo } from "../cart/items/composition-cart-item";
import {
  type Composition,
  getCompositionModel,
  loadCompositionModel,
  type Page,
  type PageRecord,
} from "../core/composition-model";
import { Runtime } from "../core/runtime";
import { portfolio } from "../portfolio/portfolio";
import type { CartItemRecord } from "../records/cart";
import type { ProjectDescriptorRecord } from "../records/projects";
import type { OptionChoice } from "../records/values";
import { ProjectDescriptor } from "./project-descriptor";
import type { ProjectService } from "./project-service";

/** The stored form. Devices keep the pages of the design, the server the whole cart item. */
export interface ProjectRecord {
  readonly descriptor: ProjectDescriptorRecord;
  readonly productId?: number;
  readonly options?: OptionChoice;
  readonly pages?: readonly PageRecord[];
  readonly compositionMetaInfo?: CompositionMetaInfo | null;
  readonly cartItem?: CartItemRecord;
}

/** A saved design: a cart item, what is known about it, and the service that keeps it. */
export class Project {
  static {
    register(this, "qem.project.Project");
  }

  constructor(
    private readonly projectService: ProjectService,
    private readonly descriptor: ProjectDescriptor,
    private cartItem: CartItem,
  ) {}

  /** Reads a stored project, after loading the catalogue and the model of its design. */
  static async read(record: ProjectRecord, service?: ProjectService | null): Promise<Project> {
    await portfolio.load();
    if (record.cartItem) await prepareItems([record.cartItem]);
    if (record.pages?.length) await loadCompositionModel();
    return Project.fromObject(record, service);
  }

  /** The product and the model of the design must have been loaded. */
  static fromObject(record: ProjectRecord, service?: ProjectService | null): Project {
    const pages = record.pages?.length ? getCompositionModel().Page.fromObjects(record.pages) : [];
    for (const element of pages.flatMap((page) => page.getTextElements())) {
      if (element.getTextImage().isLocal()) element.resetUpload();
    }
    const descriptor = ProjectDescriptor.fromObject(record.descriptor);
    if (record.options) descriptor.setOptions(record.options);
    const cartItem = record.cartItem
      ? CartItem.fromObject(record.cartItem)
      : Project.createCartItem(
          descriptor,
          descriptor.getOptions(),
          pages,
          record.compositionMetaInfo,
        );
    return new Project(service ?? findService(), descriptor, cartItem).bind();
  }

  /** The design is built when it is first needed, and then takes over the pages. */
  static createCartItem(
    descriptor: ProjectDescriptor,
    options: OptionChoice,
    pages: readonly Page[],
    compositionMetaInfo?: CompositionMetaInfo | null,
  ): CompositionCartItem {
    const product = portfolio.getProductWithFallbackToGroupIdAndOptions(
      descriptor.getProductId(),
      descriptor.getProductGroupId(),
      options,
    );
    const metaInfo = compositionMetaInfo ?? {};
    const item = new CompositionCartItem(0, product, 1, options, null, metaInfo);
    item.setStoredPages(pages);
    return item;
  }

  /** Lets the cart item know its project, where it can. */
  bind(): this {
    if (isStorageProjectCartItem(this.cartItem)) this.cartItem.setStorageProject(this);
    return this;
  }

  /** The same project for a copy of its cart item. */
  copyFor(cartItem: CartItem): Project {
    return new Project(this.projectService, this.descriptor, cartItem);
  }

  getProjectService(): ProjectService {
    return this.projectService;
  }

  getDescriptor(): ProjectDescriptor {
    return this.descriptor;
  }

  getCartItem(): CartItem {
    return this.cartItem;
  }

  setCartItem(cartItem: CartItem): void {
    this.cartItem = cartItem;
  }

  /** Null for designs of the newer editors. */
  getCompositionCartItem(): CompositionCartItem | null {
    return this.cartItem instanceof CompositionCartItem ? this.cartItem : null;
  }

  isComposer2Project(): boolean {
    return this.getCompositionCartItem() !== null;
  }

  /** Null for designs of the newer editors. */
  async loadComposition(): Promise<Composition | null> {
    return (await this.getCompositionCartItem()?.loadComposition()) ?? null;
  }

  getId(): string {
    return this.descriptor.getId();
  }

  getName(): string {
    return this.descriptor.getName();
  }

  getDescription(): string {
    return this.descriptor.getDescription();
  }

  setDescription(description: string): void {
    this.descriptor.setDescription(description);
  }

  getProductId(): number {
    return this.cartItem.getProduct().getId();
  }

  getOptions(): OptionChoice {
    return this.cartItem.getOptions();
  }

  toObject(): ProjectRecord {
    this.descriptor.setOptions(this.getOptions());
    const item = this.getCompositionCartItem();
    const composition = item?.getComposition();
    const pages = composition
      ? this.projectService.getPages(composition)
      : (item?.getStoredPages() ?? []);
    return {
      descriptor: this.descriptor.toObject(),
      productId: this.getProductId(),
      options: this.getOptions(),
      pages: pages.map((page) => page.toObject()),
      compositionMetaInfo: item?.getCompositionMetaInfo() ?? null,
    };
  }
}

function findService(): ProjectService {
  const runtime = Runtime.get();
  return runtime.getOfflineProjectService() ?? runtime.getOnlineProjectService();
}
