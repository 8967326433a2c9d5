import type { DimensionRecord, InsetsRecord, PointRecord } from "@/nuvel/core/geometry";
import type { FiltersSource } from "../../picedit/filters/filters";
import {
  EmptyPageProblem,
  PageWithEmptyPicturesProblem,
  PageWithoutPicturesProblem,
} from "../checks/problems";
import { setProblem } from "../checks/set-problem";
import { ClipartElement } from "../elements/clipart-element";
import { type Element, ElementType, isQuarterTurn } from "../elements/element";
import { getUprightRotation, PictureElement } from "../elements/picture-element";
import type { Composition } from "../model/composition";
import { Permissions, type PermissionsRecord } from "../model/permissions";
import { readList, readPoint, readSize, readText } from "../model/stored-values";
import { Tooltip, type TooltipRecord } from "../model/tooltip";
import type { View } from "../model/view";
import type { ViewPage } from "../model/view-page";
import { TextElement } from "../text/text-element";
import { findPlace, type Place } from "./find-place";
import { createFitElement } from "./fit";
import { addOperations, type ElementsByType, Layer, type LayerRecord } from "./layer";
import * as layouts from "./layouts";
import { PageBackground, type PageBackgroundRecord } from "./page-background";

type Picture = nuvel.io.Picture;
type PageLayout = qem.resources.PageLayout;

export interface PageRecord {
  readonly id: string;
  readonly size: DimensionRecord;
  readonly originalSize?: DimensionRecord;
  readonly centerPoints?: readonly PointRecord[];
  readonly defaultZoom?: boolean;
  readonly textConstraints?: InsetsRecord | null;
  readonly permissions?: PermissionsRecord;
  readonly layers: readonly LayerRecord[];
  readonly background?: PageBackgroundRecord | null;
  readonly tags?: readonly string[];
  readonly tooltips?: readonly TooltipRecord[];
}

/** Marks a page of an old record, which gets its tags back from its template. */
export const LOST_TAGS = "bug.lostTags";

/** How much of the page's sides a new element takes. */
const SHARE = 0.4;
const SHARE_OF_SINGLE_PICTURE = 0.6;
const EMPTY_FRAME_SIZE = new nuvel.Dimension(13, 9);

/** One printed page: layers from bottom to top over a background. */
export class Page extends nuvel.Object {
  static readonly createFitElement = createFitElement;
  static readonly fixPictureElementSizes = layouts.fixPictureElementSizes;

  private readonly validator: nuvel.validation.Validator = new nuvel.validation.Validator(this);
  private composition: Composition | null = null;
  private layers: readonly Layer[] = [];
  private usedLayout: PageLayout | null = null;

  constructor(
    private readonly id: string,
    private readonly size: nuvel.Dimension,
    /** The size of layouts that are made from the page. */
    private readonly originalSize = size,
    private readonly centerPoints: readonly nuvel.Point[] = [],
    private readonly defaultZoom = false,
    /** The distances from the edges that texts keep. */
    private readonly textConstraints: nuvel.Insets | null = null,
    private readonly permissions = new Permissions(),
    layers: readonly Layer[] = [],
    private background: PageBackground | null = null,
    private tags: readonly string[] = [],
    private readonly tooltips: readonly Tooltip[] = [],
  ) {
    super();
    this.attach(layers);
  }

  static fromObject(record: PageRecord): Page {
    return new Page(
      readText("page id", record.id),
      readSize(record.size),
      readSize(record.originalSize ?? record.size),
      readList("centre points", record.centerPoints ?? [], { fromObject: readPoint }),
      Boolean(record.defaultZoom),
      record.textConstraints && nuvel.Insets.fromObject(record.textConstraints),
      Permissions.fromObject(record.permissions),
      readList("layers", record.layers, Layer),
      record.background && PageBackground.fromObject(record.background),
      Array.from(record.tags ?? [LOST_TAGS], String),
      readList("tooltips", record.tooltips ?? [], Tooltip),
    );
  }

  static fromObjects(records: readonly PageRecord[]): Page[] {
    return readList("pages", records, Page);
  }

  toObject(): PageRecord {
    return {
      id: this.id,
      size: this.size.toObject(),
      originalSize: this.originalSize.toObject(),
      centerPoints: this.centerPoints.map((point) => point.toObject()),
      defaultZoom: this.defaultZoom,
      textConstraints: this.textConstraints?.toObject() ?? null,
      permissions: this.permissions.toObject(),
      layers: this.layers.map((layer) => layer.toObject()),
      background: this.background?.toObject() ?? null,
      tags: this.tags,
      tooltips: this.tooltips.map((tooltip) => tooltip.toObject()),
    };
  }

  clone(): Page {
    const copy = new Page(
      this.id,
      this.size,
      this.originalSize,
      this.centerPoints,
      this.defaultZoom,
      this.textConstraints,
      this.permissions.clone(),
      this.cloneLayers(),
      this.background,
      this.tags,
      this.tooltips,
    );
    copy.usedLayout = this.usedLayout;
    return copy;
  }

  /** Returns a function that brings the present content back: the same layers and elements, not copies. */
  remember(): () => void {
    const { layers, background, usedLayout } = this;
    const states = layers.map((layer) => layer.remember());
    return () => {
      this.background = background;
      this.usedLayout = usedLayout;
      if (layers !== this.layers) this.attach(layers);
      for (const restore of states) restore();
      this.announceLayers();
    };
  }

  onLayersChanged(): nuvel.ListenerList<Page> {
    return nuvel.listOf(this, "onLayersChanged");
  }

  override change(): this {
    this.validator.validate();
    return super.change();
  }

  getId(): string {
    return this.id;
  }

  getSize(): nuvel.Dimension {
    return this.size;
  }

  getWidth(): number {
    return this.size.getWidth();
  }

  getHeight(): number {
    return this.size.getHeight();
  }

  getOriginalSize(): nuvel.Dimension {
    return this.originalSize;
  }

  getCenterPoints(): readonly nuvel.Point[] {
    return this.centerPoints;
  }

  isDefaultZoom(): boolean {
    return this.defaultZoom;
  }

  getTextConstraints(): nuvel.Insets | null {
    return this.textConstraints;
  }

  getTooltips(): readonly Tooltip[] {
    return this.tooltips;
  }

  getTags(): readonly string[] {
    return this.tags;
  }

  hasTag(tag: string): boolean {
    return this.tags.includes(tag);
  }

  /** Takes the tags of a fresh page of the same template. */
  recoverTags(fresh: Page): void {
    this.tags = fresh.tags;
  }

  isCover(): boolean {
    return this.hasTag("cover");
  }

  /** Of a calendar. */
  isMonth(): boolean {
    return (this.composition?.isCalendar() ?? false) && !this.isCover();
  }

  /** Whether it stands for two facing pages. */
  isMerged(): boolean {
    return this.hasTag("merged");
  }

  getComposition(): Composition | null {
    return this.composition;
  }

  setComposition(composition: Composition): void {
    this.composition = composition;
    this.validator.setParent(composition.getValidator());
  }

  getIndex(): number {
    return this.composition?.getPages().indexOf(this) ?? -1;
  }

  /** In the given view, or in the first that shows the page. */
  getViewPage(view?: View | null): ViewPage | null {
    const views = view ? [view] : (this.composition?.getViews() ?? []);
    const viewPages = views.flatMap((each) => each.getViewPages());
    return viewPages.find((viewPage) => viewPage.getPageId() === this.id) ?? null;
  }

  getLayers(): readonly Layer[] {
    return this.layers;
  }

  countLayers(): number {
    return this.layers.length;
  }

  cloneLayers(): Layer[] {
    return this.layers.map((layer) => layer.clone());
  }

  setLayers(layers: readonly Layer[], layout: PageLayout | null = null): void {
    const ordered = [...layers];
    if (this.wouldCoverCalendarText(ordered)) {
      console.warn("Swapping layers 3 and 4 of applied layout to keep text on top");
      [ordered[2], ordered[3]] = [ordered[3], ordered[2]];
    }
    this.usedLayout = layout;
    this.attach(ordered);
    layouts.fixPictureElementSizes(ordered, layout).done();
    this.announceLayers();
  }

  private wouldCoverCalendarText(layers: readonly Layer[]): boolean {
    const getTextLayers = (all: readonly Layer[]) =>
      all.length === 4
        ? all.slice(2).map((layer) => layer.allowsElementType(ElementType.TEXT))
        : [];
    return (
      (this.composition?.isCalendar() ?? false) &&
      nuvel.equals(getTextLayers(layers), [true, false]) &&
      nuvel.equals(getTextLayers(this.layers), [false, true])
    );
  }

  private attach(layers: readonly Layer[]): void {
    for (const layer of this.layers) {
      layer.onChanged().remove(this.change, this);
      // Pages that change places hand their layers to each other.
      if (layer.getPage() === this) layer.setPage(null);
    }
    this.layers = layers;
    for (const layer of layers) {
      layer.setPage(this);
      layer.onChanged().add(this.change, this);
    }
  }

  private announceLayers(): void {
    this.composition?.triggerPicturesChanged();
    this.change();
    this.onLayersChanged().trigger(this);
  }

  /** Moves the elements of other layers into the page's own, whose drawings stay. */
  setLayerElements(sources: readonly Layer[]): void {
    const getContent = (layer: Layer) =>
      layer.getElements().filter((element) => element.getType() !== ElementType.SVG);
    const contents = sources.map(getContent);
    this.layers.forEach((layer, i) => {
      for (const element of getContent(layer)) element.remove();
      if (sources[i]) layer.setPermissions(sources[i].getPermissions().clone());
    });
    contents.forEach((elements, i) => {
      const layer = this.layers[Math.min(i, this.layers.length - 1)];
      for (const element of elements) layer?.appendElement(element);
    });
    this.announceLayers();
  }

  /** From bottom to top. */
  getElements(): Element[] {
    return this.layers.flatMap((layer) => layer.getElements());
  }

  getElementsByType<Type extends ElementType>(type: Type): ElementsByType[Type][] {
    return this.layers.flatMap((layer) => layer.getElementsByType(type));
  }

  getPictureElements(): PictureElement[] {
    return this.getElementsByType(ElementType.PICTURE);
  }

  getEmptyPictureElements(): PictureElement[] {
    return this.getPictureElements().filter((element) => element.isEmpty());
  }

  hasEmptyPictureElements(): boolean {
    return this.getEmptyPictureElements().length > 0;
  }

  getTextElements(): TextElement[] {
    return this.getElementsByType(ElementType.TEXT);
  }

  getProvidedElements(): Element[] {
    return this.getElements().filter((element) => element.isProvided());
  }

  hasProvidedElements(): boolean {
    return this.getProvidedElements().length > 0;
  }

  /** Whether the customer has put nothing on it. A background behind empty frames is the layout's. */
  isEmpty(): boolean {
    const own = this.getElements().filter((element) => element.getType() !== ElementType.SVG);
    const isContent = (element: Element) =>
      !element.isEmpty() && !(element.isProvided() && element instanceof ClipartElement);
    return !own.some(isContent) && (!this.background || this.hasEmptyPictureElements());
  }

  /** Frames that may not be removed are emptied. */
  clear(): void {
    for (const element of this.getElements()) {
      if (element.getType() === ElementType.SVG) continue;
      if (element.isDeleteAllowed()) element.remove();
      else if (element instanceof TextElement && !element.isProvided()) element.clear();
      else if (element instanceof PictureElement && element.isSetPictureAllowed()) {
        element.setPicture(null);
      }
    }
    this.usedLayout = null;
    if (this.isSetBackgroundAllowed()) this.setBackground(null);
  }

  getPermissions(): Permissions {
    return this.permissions;
  }

  /** The topmost layer that takes elements of the kind. */
  getLayerForType(type: ElementType): Layer | null {
    if (!this.permissions.isAllowed(addOperations[type])) return null;
    return this.layers.findLast((layer) => layer.allowsElementType(type)) ?? null;
  }

  allowsElementType(type: ElementType): boolean {
    return this.getLayerForType(type) !== null;
  }

  isAddPictureAllowed(): boolean {
    return this.allowsElementType(ElementType.PICTURE);
  }

  /** No product limits the number of texts. */
  isAddTextAllowed(_count = 1): boolean {
    return this.allowsElementType(ElementType.TEXT);
  }

  isAddClipartAllowed(): boolean {
    return this.allowsElementType(ElementType.CLIPART);
  }

  isAddElementAllowed(): boolean {
    return this.isAddPictureAllowed() || this.isAddTextAllowed() || this.isAddClipartAllowed();
  }

  isAddElementsAllowed(elements: readonly Element[]): boolean {
    return elements
      .map((element) => element.getType())
      .every((type) => type !== ElementType.SVG && this.allowsElementType(type));
  }

  isSetBackgroundAllowed(): boolean {
    return this.isAddPictureAllowed();
  }

  /** Layouts bring their own layers, so those of the page don't decide. */
  isApplyLayoutAllowed(): boolean {
    return this.permissions.isAllowed(addOperations[ElementType.PICTURE]);
  }

  addElement<E extends Element>(element: E): E {
    const layer = this.getLayerForType(element.getType());
    if (!layer) {
      throw new nuvel.NotAllowedError(`The page takes no elements of type ${element.getType()}`);
    }
    return layer.appendElement(element);
  }

  addPicture(
    picture: Picture | null,
    position: nuvel.Point | null = null,
    size: nuvel.Dimension | null = null,
    single = true,
  ): PictureElement {
    return this.addPictureOf(single ? 1 : 2, picture, position, size);
  }

  /** One of `count` pictures on the page: they share the room that a single one gets. */
  addPictureOf(
    count: number,
    picture: Picture | null,
    position: nuvel.Point | null = null,
    size: nuvel.Dimension | null = null,
  ): PictureElement {
    const share = SHARE_OF_SINGLE_PICTURE / Math.sqrt(count);
    const element = this.addElement(this.createPictureElement(picture, position, size, share));
    // What lies in front of all other photos, such as a title, stays there.
    const layer = element.getLayer()!;
    const below = layer.getElements().findLastIndex((other) => {
      const type = other.getType();
      return other !== element && (type === ElementType.PICTURE || type === ElementType.SVG);
    });
    layer.insertElement(element, below + 1);
    element.correctPlacing();
    return element;
  }

  createPictureElement(
    picture: Picture | null,
    position: nuvel.Point | null = null,
    size: nuvel.Dimension | null = null,
    share = SHARE,
  ): PictureElement {
    const contentRotation = getUprightRotation(picture);
    const stored = picture?.getDimension() ?? EMPTY_FRAME_SIZE;
    const shape = isQuarterTurn(contentRotation) ? stored.swap() : stored;
    const place =
      position && size
        ? { location: position, size }
        : findPlace(this, shape.getAspectRatio(), position, share);
    return new PictureElement({
      position: place.location,
      size: place.size,
      picture,
      contentRotation,
    });
  }

  addClipart(
    clipart: qem.resources.Clipart,
    position: nuvel.Point | null = null,
    size: nuvel.Dimension | null = null,
  ): ClipartElement {
    const place = findPlace(this, size?.getAspectRatio() ?? 1, position, SHARE / 2);
    return this.addElement(
      new ClipartElement({
        position: place.location,
        size: size ?? place.size,
        clipartUri: clipart.getUri(),
        tags: clipart.getTags(),
      }),
    );
  }

  /** A free place for a new text, or its size at the given position. On a calendar's month it is for one of the days. */
  findPlace(aspectRatio: number, position: nuvel.Point | null = null): Place {
    return findPlace(this, aspectRatio, position, this.isMonth() ? SHARE / 2 : SHARE);
  }

  getBackground(): PageBackground | null {
    return this.background;
  }

  /** A background picture stays: products and layouts may have both. */
  setBackground(background: PageBackground | null): void {
    this.background = background;
    this.change();
  }

  getBackgroundPicture(): PictureElement | null {
    return this.getPictureElements().find((element) => element.isBackground()) ?? null;
  }

  /** Returns the element that is used: a copy of one from another page, none when that can't be added. */
  setBackgroundPicture(element: PictureElement | null): PictureElement | null {
    for (const old of this.getPictureElements()) {
      if (old === element || !old.isBackground()) continue;
      old.setBackground(false);
      old.remove();
    }
    if (!element) return null;
    const isOwn = element.getPage() === this;
    if (!isOwn && !this.isAddPictureAllowed()) return null;
    const used = isOwn ? element : this.addElement(element.getPage() ? element.clone() : element);
    used.sendToBack();
    used.setDecoEffectGroupId(null);
    used.maximize();
    used.setBackground(true);
    if (this.background) this.setBackground(null);
    return used;
  }

  getUsedLayout(): PageLayout | null {
    return this.usedLayout;
  }

  overrideUsedLayout(layout: PageLayout): void {
    this.usedLayout = layout;
  }

  /**
   * The page's pictures go into the layout's frames; those without one are dropped. The customer's texts take the
   * look of the layout's own, and his stickers stay.
   */
  applyLayout(layout: PageLayout): void {
    layouts.applyLayout(this, layout);
  }

  /** Returns the elements that received a picture. */
  applyPictures(
    pictures: readonly Picture[],
    croppings: readonly (qem.io.Cropping | null)[] = [],
    filters: readonly FiltersSource[] = [],
  ): PictureElement[] {
    return layouts.placePictures(this, pictures).map(([i, element]) => {
      if (croppings[i]) element.setCropping(croppings[i]);
      if (filters[i]) element.setFilters(filters[i]);
      return element;
    });
  }

  /** Replaces the content by a copy of another page's, scaled to this page. */
  fill(source: Page, takeOver = false): void {
    layouts.fillPage(this, source, takeOver);
  }

  /** As `fill`, but the content of a like page comes over unchanged, with its layers. */
  takeOver(source: Page): void {
    const isAlike = this.size.equals(source.size);
    if (!isAlike || this.hasProvidedElements() || source.hasProvidedElements()) {
      this.fill(source, true);
      return;
    }
    this.background = source.background;
    this.setLayers(source.cloneLayers(), source.usedLayout);
  }

  convertToLayout(uri: string, keepTexts = false): PageLayout {
    return layouts.convertToLayout(this, uri, keepTexts);
  }

  /** Adds those of the background and the cliparts that the list lacks. */
  getResourceURIs(uris: string[] = []): string[] {
    const cliparts = this.getElementsByType(ElementType.CLIPART);
    const own = [this.background?.getBackgroundUri(), ...cliparts.map((e) => e.getClipartUri())];
    return collect(uris, own);
  }

  getDecoEffectGroupIds(ids: string[] = []): string[] {
    const own = this.getPictureElements().map((element) => element.getDecoEffectGroupId());
    return collect(ids, own);
  }

  removeResources(uris: readonly string[]): void {
    if (uris.includes(this.background?.getBackgroundUri() ?? "")) this.setBackground(null);
    for (const element of this.getElementsByType(ElementType.CLIPART)) {
      if (uris.includes(element.getClipartUri())) element.remove();
    }
  }

  removeDecoEffectGroups(ids: readonly string[]): void {
    for (const element of this.getPictureElements()) {
      if (ids.includes(element.getDecoEffectGroupId() ?? "")) element.setDecoEffectGroupId(null);
    }
  }

  getValidator(): nuvel.validation.Validator {
    return this.validator;
  }

  validate(validator: nuvel.validation.Validator): void {
    if (!this.composition?.hasCartItem()) return;
    const isEmpty = this.isEmpty();
    const hasFrames = this.getPictureElements().length > 0;
    const checks = [
      [
        "emptyPictureElements",
        PageWithEmptyPicturesProblem,
        !isEmpty && this.hasEmptyPictureElements(),
      ],
      [
        "noPictureElements",
        PageWithoutPicturesProblem,
        !isEmpty && !hasFrames && this.isAddPictureAllowed(),
      ],
      ["emptyPAGE", EmptyPageProblem, isEmpty && this.isAddElementAllowed()],
    ] as const;
    for (const [key, Problem, exists] of checks) {
      setProblem(validator, key, exists, () => new Problem(this));
    }
  }
}

function collect(list: string[], values: readonly (string | null | undefined)[]): string[] {
  for (const value of values) if (value && !list.includes(value)) list.push(value);
  return list;
}
