import { IllegalStateError } from "@/nuvel/core/errors";
import type { Dimension } from "@/nuvel/core/geometry";
import type { ListenerList } from "@/nuvel/core/listener-list";
import type { Picture } from "@/nuvel/io/files";
import { loadLateScript } from "../core/late-script";
import type { Cropping } from "../io/cropping";
import type { ServerTextImage } from "../io/upload";
import type { OptionChoice } from "../records/values";

/**
 * What carts and projects use of the older editor's designs. The design model builds on carts itself: it makes
 * itself known by `provideCompositionModel` instead of being imported. Lengths are millimetres.
 */
export interface Composition {
  onChanged(): ListenerList<unknown>;
  clone(): Composition;
  toObject(): object;
  countViews(): number;
  getView(index: number): CompositionView;
  getPages(): readonly Page[];
  getPictureElements(): readonly PictureElement[];
  getTextElements(): readonly TextElement[];
  getPictures(): readonly Picture[];
  /** Every element that shows the old picture shows the new one afterwards. */
  replacePicture(oldPicture: Picture, newPicture: Picture): void;
  replacePictureId(oldId: string, newPicture: Picture): void;
  /** Takes over the content of another design's pages, in the sizes of this one's. */
  fillPages(pages: readonly Page[], takeOver: boolean): Composition;
  /** Empties the elements that show one of the pictures; answers whether there were any. */
  updateUnloadablePictureElements(ids: readonly string[]): boolean;
  areResourcesMissing(): Promise<boolean>;
  removeMissingResources(): Promise<Composition>;
}

export type CompositionView = object;

export interface Page {
  toObject(): object;
  getSize(): Dimension;
  getLayers(): readonly object[];
  setLayerElements(layers: readonly object[]): void;
  getBackground(): object | null;
  setBackground(background: object | null): void;
  getTextElements(): readonly TextElement[];
}

export interface PictureElement {
  getPicture(): Picture | null;
  setPicture(picture: Picture | null, keepCropping?: boolean): void;
  getPictureArea(decoEffect: null): { getSize(): Dimension };
  getCropping(): Cropping | null;
  getPage(): Page | null;
}

export interface TextElement {
  isEmpty(): boolean;
  getTextImage(): TextImage;
  replaceImage(image: TextImage, id: string): void;
  /** The text will be drawn and uploaded again. */
  resetUpload(): void;
}

/** The picture that a text is shown and printed as. */
export interface TextImage {
  isLocal(): boolean;
  /** Of images that are drawn on the device. */
  upload?(): Promise<ServerTextImage>;
}

/** How one product of the older editor is built. */
export interface ProductDefinition {
  createComposition(
    definitionId: string,
    options: OptionChoice,
    /** The value of "pagecount" from which the smallest page count and spine follow. */
    minimumPageCount?: string | null,
    pages?: readonly Page[],
  ): Composition;
}

export interface CompositionModel {
  readonly Composition: { fromObject(record: object): Composition };
  readonly Page: { fromObjects(records: readonly object[]): Page[] };
  readonly compositionService: {
    loadProductDefinition(definitionId: string): Promise<ProductDefinition>;
    getProductDefinition(definitionId: string): ProductDefinition;
    clearCompositionTemplateCache(): void;
  };
  createTextImage(element: TextElement, createdOnClient: boolean, id: string): TextImage;
  /** The view without placeholders, as a data address; `size` is the longer side in pixels. */
  renderView(
    view: CompositionView,
    size: number,
    mimeType: string,
    quality?: number,
  ): Promise<string>;
}

let model: CompositionModel | null = null;

export function provideCompositionModel(provided: CompositionModel): void {
  model = provided;
}

export async function loadCompositionModel(): Promise<CompositionModel> {
  if (!model) await loadLateScript();
  return getCompositionModel();
}

/** Null until the late script has run. */
export function getOptCompositionModel(): CompositionModel | null {
  return model;
}

export function getCompositionModel(): CompositionModel {
  if (!model)
    throw new IllegalStateError("The design model of the older editor has not been loaded");
  return model;
}
