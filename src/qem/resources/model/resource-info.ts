/*
 * Lists resources with just enough data to show and sort them, and loads the real thing on demand.
 * ResourceInfo.fromObject picks the subclass by the record's type, and toObject writes a record
 * that can be read back. Loading goes through one loader shared by all infos, except for custom
 * layouts, which carry their content. Layout infos can also form chains, which exist only after
 * linkTo has been called with their neighbours.
 */
import { NuvelTypeError } from "@/nuvel/core/errors";
import { Dimension, type DimensionRecord, type InsetsRecord } from "@/nuvel/core/geometry";
import { register } from "@/nuvel/core/registry";
import { ResourceKind } from "../../records/design";
import type { Resources } from "../loader";
import type { DecoEffectGroup } from "./deco-effect";
import { PageLayout, type PageLayoutRecord } from "./page-layout";
import type { Background, Clipart, Resource, ResourceRecord } from "./resource";

export type ResourceType = (typeof ResourceKind)[keyof typeof ResourceKind];

/** How much of a layout's edges may be cut off, for one kind of page. Millimetres. */
export interface CutRectInsets extends InsetsRecord {
  readonly type: (typeof PageLayoutInfoCutRectInsets.Type)[keyof typeof PageLayoutInfoCutRectInsets.Type];
}

/**
 * Because of "as const" the values stay literal types, from which CutRectInsets derives the kinds
 * it accepts.
 */
export const PageLayoutInfoCutRectInsets = {
  Type: {
    COVER_COMBINED: "COVER_COMBINED",
    INNER_LEFT_PAGE: "INNER_LEFT_PAGE",
    INNER_RIGHT_PAGE: "INNER_RIGHT_PAGE",
    INNER_COMBINED: "INNER_COMBINED",
  },
} as const;

interface PageLayoutInfoRecord extends ResourceRecord {
  readonly type: "PAGELAYOUT";
  readonly size: DimensionRecord;
  readonly pictureAreaCount: number;
  readonly previewImageUrl?: string | null;
  readonly cutRect?: readonly CutRectInsets[] | null;
  /** The layout for the next page, where several belong together. */
  readonly next?: string | null;
}

/**
 * Has no URI, tags or size of its own; they are taken from the layout inside.
 */
interface CustomPageLayoutInfoRecord {
  readonly type: "PAGELAYOUT";
  readonly layout: PageLayoutRecord;
}

interface DecoEffectInfoRecord extends ResourceRecord {
  readonly type: "DECOEFFECT";
  readonly groupId: string;
}

interface PlainInfoRecord extends ResourceRecord {
  readonly type: "CLIPART" | "BACKGROUND";
}

/**
 * Two of these share the type "PAGELAYOUT", so the type alone doesn't tell them apart.
 */
export type ResourceInfoRecord =
  PageLayoutInfoRecord | CustomPageLayoutInfoRecord | DecoEffectInfoRecord | PlainInfoRecord;

/** What packages list of a resource, so that it is loaded only when somebody uses it. */
export abstract class ResourceInfo {
  static {
    register(this, "qem.resources.ResourceInfo");
  }

  /** Set by the loader, whose packages hold these infos. */
  static resources: Resources;

  constructor(
    private readonly type: ResourceType,
    private readonly uri: string,
    private readonly tags: readonly string[] = [],
  ) {}

  /**
   * Gives a group for effects and a single resource for the other types.
   */
  abstract loadResource(): Promise<Resource | DecoEffectGroup>;

  getType(): ResourceType {
    return this.type;
  }

  getUri(): string {
    return this.uri;
  }

  getTags(): readonly string[] {
    return this.tags;
  }

  /**
   * Subclasses with more data extend this record; for cliparts and backgrounds it is complete.
   */
  toObject(): object {
    return { type: this.type, uri: this.uri, tags: this.tags };
  }

  static fromObject(record: ResourceInfoRecord): ResourceInfo {
    switch (record.type) {
      case ResourceKind.PAGELAYOUT:
        // The key "layout" marks a custom layout, which has to be read from its content because
        // the loader isn't asked for it.
        return "layout" in record
          ? CustomPageLayoutInfo.fromObject(record)
          : PageLayoutInfo.fromObject(record);
      case ResourceKind.DECOEFFECT:
        return new DecoEffectInfo(record.uri, record.tags ?? [], record.groupId);
      case ResourceKind.CLIPART:
        return new ClipartInfo(record.uri, record.tags ?? []);
      case ResourceKind.BACKGROUND:
        return new BackgroundInfo(record.uri, record.tags ?? []);
      default:
        // Records come from data that the compiler can't check, so other types are possible. The
        // error also ends fromObjects, which then returns none of the infos.
        throw new NuvelTypeError(
          `Unknown resource type: ${(record as { readonly type: unknown }).type}`,
        );
    }
  }

  static fromObjects(records: readonly ResourceInfoRecord[]): ResourceInfo[] {
    // Can be passed without its class because it names the classes it uses instead of this.
    return records.map(ResourceInfo.fromObject);
  }
}

export class PageLayoutInfo extends ResourceInfo {
  static {
    register(this, "qem.resources.PageLayoutInfo");
  }

  /**
   * Both ends stay null until linkTo runs. A layout never sets its own prev; the one before it
   * does.
   */
  private prev: PageLayoutInfo | null = null;
  private next: PageLayoutInfo | null = null;

  constructor(
    uri: string,
    tags: readonly string[],
    private readonly size: Dimension,
    private readonly pictureAreaCount: number,
    private readonly previewImageUrl: string | null = null,
    private readonly cutRect: readonly CutRectInsets[] | null = null,
    private readonly nextUri: string | null = null,
  ) {
    super(ResourceKind.PAGELAYOUT, uri, tags);
  }

  override loadResource(): Promise<PageLayout> {
    return ResourceInfo.resources.loadPageLayout(this.getUri());
  }

  /** Millimetres. */
  getSize(): Dimension {
    return this.size;
  }

  getPictureAreaCount(): number {
    return this.pictureAreaCount;
  }

  /** With %SIZE%, %WIDTH% and %HEIGHT% to be filled in. */
  getPreviewImageUrl(): string | null {
    return this.previewImageUrl;
  }

  getCutRect(): readonly CutRectInsets[] | null {
    return this.cutRect;
  }

  /** Layouts in a chain are applied together, each to the next page. */
  isChained(): boolean {
    return this.hasPrev() || this.hasNext();
  }

  isChainHead(): boolean {
    // For layouts A, B and C in a row only A is a head. B has both neighbours, C only a previous
    // one, and a layout outside any chain is no head either.
    return this.hasNext() && !this.hasPrev();
  }

  hasPrev(): boolean {
    return this.prev !== null;
  }

  getPrev(): PageLayoutInfo | null {
    return this.prev;
  }

  hasNext(): boolean {
    return this.next !== null;
  }

  getNext(): PageLayoutInfo | null {
    return this.next;
  }

  /** Finds the layout after this one among those of the same category. */
  linkTo(infos: readonly ResourceInfo[]): void {
    // Most cases of a missing partner are tolerated: without a next URI, or when it leads to
    // nothing, to another type or to the layout itself, the info simply stays unlinked.
    if (!this.nextUri) return;
    const next = infos.find((info) => info.getUri() === this.nextUri);
    if (!(next instanceof PageLayoutInfo) || next === this) return;
    this.next = next;
    // Sets the way back at once, so the two directions agree. The next layout needs its own call
    // to be linked further.
    next.prev = this;
  }

  /**
   * Absent optional parts are left out altogether. The next layout is written as its URI, not as
   * an object, so the links have to be made again after reading.
   */
  override toObject(): object {
    return {
      ...super.toObject(),
      size: this.size.toObject(),
      pictureAreaCount: this.pictureAreaCount,
      ...(this.previewImageUrl && { previewImageUrl: this.previewImageUrl }),
      ...(this.cutRect && { cutRect: this.cutRect }),
      ...(this.nextUri && { next: this.nextUri }),
    };
  }

  static override fromObject(record: PageLayoutInfoRecord): PageLayoutInfo {
    const { uri, tags, size, pictureAreaCount, previewImageUrl, cutRect, next } = record;
    // Absent optional values become null through the constructor's defaults, so the getters don't
    // return undefined.
    return new PageLayoutInfo(
      uri,
      tags ?? [],
      Dimension.fromObject(size),
      pictureAreaCount,
      previewImageUrl,
      cutRect,
      next,
    );
  }
}

/** Carries a layout of the customer's own, which no server knows. */
export class CustomPageLayoutInfo extends PageLayoutInfo {
  static {
    register(this, "qem.resources.CustomPageLayoutInfo");
  }

  constructor(private readonly layout: PageLayout) {
    // The number of pictures is counted once here and doesn't follow later changes to the layout.
    super(layout.getUri(), layout.getTags(), layout.getSize(), layout.getPictureElementsCount());
  }

  override loadResource(): Promise<PageLayout> {
    // Hands out the very layout it holds, the same object on each call. A caller that wants to
    // alter it should take a clone.
    return Promise.resolve(this.layout);
  }

  override toObject(): CustomPageLayoutInfoRecord {
    // Leaves out the inherited fields, as the layout's record already has them, and writes the key
    // by which fromObject recognises the kind.
    return { type: ResourceKind.PAGELAYOUT, layout: this.layout.toObject() };
  }

  /**
   * The parameter is a plain object because a static override has to fit the inherited signature,
   * and the two records have too little in common for that.
   */
  static override fromObject(record: object): CustomPageLayoutInfo {
    const { layout } = record as CustomPageLayoutInfoRecord;
    return new CustomPageLayoutInfo(PageLayout.fromObject(layout));
  }
}

/** Customers choose a whole group of effects; the size of the element decides which of them is drawn. */
export class DecoEffectInfo extends ResourceInfo {
  static {
    register(this, "qem.resources.DecoEffectInfo");
  }

  constructor(
    uri: string,
    tags: readonly string[],
    private readonly groupId: string,
  ) {
    super(ResourceKind.DECOEFFECT, uri, tags);
  }

  getId(): string {
    return this.groupId;
  }

  override loadResource(): Promise<DecoEffectGroup> {
    // Loads by the group's id; the URI only identifies the entry in lists.
    return ResourceInfo.resources.loadDecoEffectGroup(this.groupId);
  }

  override toObject(): object {
    // Without the group's id, an info read back from this record could not load its effects.
    return { ...super.toObject(), groupId: this.groupId };
  }
}

export class ClipartInfo extends ResourceInfo {
  static {
    register(this, "qem.resources.ClipartInfo");
  }

  /**
   * The tags may be left out here, which suits callers that know only the URI.
   */
  constructor(uri: string, tags: readonly string[] = []) {
    super(ResourceKind.CLIPART, uri, tags);
  }

  override loadResource(): Promise<Clipart> {
    return ResourceInfo.resources.loadClipart(this.getUri());
  }
}

/**
 * Needs no record of its own form: the URI and tags written by the base class are all that reading
 * it back takes.
 */
export class BackgroundInfo extends ResourceInfo {
  static {
    register(this, "qem.resources.BackgroundInfo");
  }

  constructor(uri: string, tags: readonly string[] = []) {
    super(ResourceKind.BACKGROUND, uri, tags);
  }

  override loadResource(): Promise<Background> {
    return ResourceInfo.resources.loadBackground(this.getUri());
  }
}
