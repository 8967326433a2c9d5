import { paths } from "../../core/paths";
import type { ServerTextImage } from "../../io/upload";
import { type RenderedTextRecord, SERVER_TEXT_IMAGE_PREFIX } from "../../records/pictures";
import { ElementError } from "../elements/element";
import type { TextElement } from "./text-element";

const DEFAULT_SIZE = 512;

/** The factor by which texts are drawn finer than the product's resolution asks. */
export function getTextQualityCorrectionFactor(): number {
  return 1;
}

/** What was found out while a text was drawn. */
export interface TextAnswer {
  /** Whether the end of the text didn't fit. */
  readonly overflow?: boolean;
  readonly unrenderableCharacters?: readonly string[];
}

/** It carries its own answer: that of the text in another size may come later, or earlier. */
export type TextPicture = nuvel.ui.Image & TextAnswer;

/** The picture that a text is shown and printed as. A stored design may name any registered subclass. */
export abstract class TextImage {
  /** The dotted name under which the class is registered. */
  declare static readonly displayName: string;

  private latest: TextAnswer = {};

  constructor(protected readonly element: TextElement) {}

  /** The size is the longer side in pixels. */
  abstract loadImage(size?: number): nuvel.CancelablePromise<TextPicture>;

  protected async loadPicture(url: string, answer: TextAnswer): Promise<TextPicture> {
    const picture = Object.assign(await nuvel.ui.Image.preload(url), answer);
    this.latest = answer;
    return picture;
  }

  /** Of the images that are local. */
  upload?(): Promise<ServerTextImage>;

  /** Whether an order has to upload it. */
  isLocal(): boolean {
    return false;
  }

  getClassName(): string {
    return (this.constructor as typeof TextImage).displayName;
  }

  /** In the picture that came last. */
  isOverflow(): boolean {
    return this.latest.overflow ?? false;
  }

  getUnrenderableCharacters(): readonly string[] {
    return this.latest.unrenderableCharacters ?? [];
  }
}

/** Drawn by the server whenever it is needed, for print too. */
export class ServerRenderedTextImage extends TextImage {
  static {
    nuvel.register(this, "qem.composition.ServerRenderedTextImage");
  }

  override loadImage(size = DEFAULT_SIZE): nuvel.CancelablePromise<TextPicture> {
    const path = paths.pictures.renderTextImage(qem.getThumbnailSize(size));
    // As it is now, though the request may wait for a session.
    const answer = qem.post<RenderedTextRecord>(path, this.element.toObject());
    return nuvel.CancelablePromise.fromPromise(answer).then(({ image, ...rendered }) =>
      this.loadPicture(`data:image/png;base64,${image}`, rendered),
    );
  }
}

/** An image that was drawn once and holds only as long as its element stays as it is. */
export abstract class StoredTextImage extends TextImage {
  constructor(
    element: TextElement,
    private readonly textImageId: string,
  ) {
    super(element);
    if (!textImageId) throw new nuvel.IllegalArgumentError("A stored text image needs an id");
  }

  getTextImageId(): string {
    return this.textImageId;
  }
}

export class ClientRenderedServerStoredTextImage extends StoredTextImage {
  static {
    nuvel.register(this, "qem.composition.ClientRenderedServerStoredTextImage");
  }

  /** Without a size, the image as it was uploaded. */
  buildImageUrl(size?: number): string {
    const path = paths.pictures.textImage(encodeURIComponent(this.getTextImageId()));
    return qem.getAbsoluteUrl(size ? `${path}?size=${size}` : path);
  }

  override loadImage(size = DEFAULT_SIZE): nuvel.CancelablePromise<nuvel.ui.Image> {
    const url = this.buildImageUrl(qem.getThumbnailSize(size));
    const mode = nuvel.URL.isSameOrigin(url) ? null : "use-credentials";
    return nuvel.CancelablePromise.fromPromise(nuvel.ui.Image.preload(url, mode));
  }
}

export class ServerRenderedClientStoredTextImage extends StoredTextImage {
  static {
    nuvel.register(this, "qem.composition.ServerRenderedClientStoredTextImage");
  }

  override isLocal(): boolean {
    return true;
  }

  /** The device keeps the file for the order; for the screen the text is drawn anew. */
  override loadImage(size?: number): nuvel.CancelablePromise<TextPicture> {
    return createRuntimeTextImage(this.element).loadImage(size);
  }

  override async upload(): Promise<ServerTextImage> {
    const runtime = qem.runtime.Runtime.get();
    return (await runtime.uploadLocalTextImage(this.getTextImageId())) as ServerTextImage;
  }
}

type TextImageClass = new (element: TextElement, id?: string | null) => TextImage;

export function getRuntimeTextImageClass(): TextImageClass {
  return qem.runtime.Runtime.get().getTextImageClass() as TextImageClass;
}

export function createRuntimeTextImage(element: TextElement): TextImage {
  return new (getRuntimeTextImageClass())(element);
}

export function createTextImage(
  element: TextElement,
  createdByClient: boolean,
  id: string | null = null,
  className: string | null = null,
): TextImage {
  if (id?.startsWith(SERVER_TEXT_IMAGE_PREFIX)) {
    return new ClientRenderedServerStoredTextImage(element, id);
  }
  if (className) return createNamedTextImage(element, id, className);
  if (!createdByClient) {
    return id
      ? new ClientRenderedServerStoredTextImage(element, id)
      : new ServerRenderedTextImage(element);
  }
  if (id === null) return createRuntimeTextImage(element);
  const text = `Could not create TextImage with ID=${id}`;
  console.error(text);
  throw new nuvel.IllegalStateError(text);
}

function createNamedTextImage(element: TextElement, id: string | null, name: string): TextImage {
  const named: unknown = nuvel.getObjectByName(name);
  if (named === ServerRenderedClientStoredTextImage && !id) return createRuntimeTextImage(element);
  try {
    // The name comes from a stored design, which must not make objects of any other class.
    const isKnown = (named as TextImageClass | undefined)?.prototype instanceof TextImage;
    if (!isKnown && named !== getRuntimeTextImageClass()) {
      throw new nuvel.IllegalArgumentError(`${name} is no class of text images`);
    }
    return new (named as TextImageClass)(element, id);
  } catch (error) {
    if (!element.isEmpty()) element.setError(ElementError.UNRESOLVED_TEXT_IMAGE_PICTURE);
    const text = `Can't create an instance from ${name}. Fallback to textImageClass from runtime.`;
    console.warn(text, error);
    return createRuntimeTextImage(element);
  }
}
