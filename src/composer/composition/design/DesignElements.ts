import { NotFoundError } from "@/zirca/errors";
import type { URI } from "@/zirca/URI";
import { BackgroundImage, type BackgroundImageJSON } from "../background/BackgroundImage";
import { Frame, type FrameJSON } from "../frame/Frame";
import { Sticker, type StickerJSON } from "./Sticker";

export interface DesignElementsJSON {
  readonly stickers?: readonly StickerJSON[];
  readonly frames?: readonly FrameJSON[];
  readonly backgrounds?: readonly BackgroundImageJSON[];
}

class ElementList<Element extends { getId(): string }> {
  /** Of elements that share an id, the last one. */
  private readonly byId: ReadonlyMap<string, Element>;

  constructor(
    private readonly kind: string,
    private readonly elements: readonly Element[],
  ) {
    this.byId = new Map(elements.map((element) => [element.getId(), element]));
  }

  getAll(): Element[] {
    return [...this.elements];
  }

  has(id: string): boolean {
    return this.byId.has(id);
  }

  get(id: string): Element {
    const element = this.byId.get(id);
    if (!element) throw new NotFoundError(`No ${this.kind} with id '${id}' found`);
    return element;
  }
}

/** An operator's stickers, frames and backgrounds, to which categories and designed layouts refer by id. */
export class DesignElements {
  private readonly stickers: ElementList<Sticker>;
  private readonly frames: ElementList<Frame>;
  private readonly backgrounds: ElementList<BackgroundImage>;

  constructor(
    stickers: readonly Sticker[],
    frames: readonly Frame[],
    backgrounds: readonly BackgroundImage[],
  ) {
    this.stickers = new ElementList("sticker", stickers);
    this.frames = new ElementList("frame", frames);
    this.backgrounds = new ElementList("background", backgrounds);
  }

  static fromJSON(json: DesignElementsJSON, baseURI?: URI | string | null): DesignElements {
    return new DesignElements(
      json.stickers?.map((sticker) => Sticker.fromJSON(sticker, baseURI)) ?? [],
      json.frames?.map((frame) => Frame.fromJSON(frame, baseURI)) ?? [],
      json.backgrounds?.map((background) => BackgroundImage.fromJSON(background, baseURI)) ?? [],
    );
  }

  getStickers(): Sticker[] {
    return this.stickers.getAll();
  }

  hasSticker(id: string): boolean {
    return this.stickers.has(id);
  }

  getSticker(id: string): Sticker {
    return this.stickers.get(id);
  }

  getFrames(): Frame[] {
    return this.frames.getAll();
  }

  hasFrame(id: string): boolean {
    return this.frames.has(id);
  }

  getFrame(id: string): Frame {
    return this.frames.get(id);
  }

  getBackgrounds(): BackgroundImage[] {
    return this.backgrounds.getAll();
  }

  hasBackground(id: string): boolean {
    return this.backgrounds.has(id);
  }

  getBackground(id: string): BackgroundImage {
    return this.backgrounds.get(id);
  }
}
