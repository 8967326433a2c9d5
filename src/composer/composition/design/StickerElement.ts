/*
 * Puts a sticker on a page as an element that can be stored, copied, laid out and converted to
 * another page size. Records become elements through fromJSON and go back through toJSON, while
 * clone copies by way of getArgs and the constructor. Each of these paths adds the sticker to what
 * PageElement supplies. The sticker is set once, and a copy shares the instance of the element
 * that it was made from.
 */
import { Point } from "@/zirca/math/Point";
import type { URI } from "@/zirca/URI";
import { STICKER_ELEMENT_TYPE } from "../layout/PageElementLayout";
import { StickerElementLayout } from "../layout/StickerElementLayout";
import { PageElement, type PageElementArgs, type PageElementJSON } from "../PageElement";
import { Sticker, type StickerJSON } from "./Sticker";

export interface StickerElementArgs extends PageElementArgs {
  readonly sticker: Sticker;
}

export interface StickerElementJSON extends PageElementJSON {
  readonly type: typeof STICKER_ELEMENT_TYPE;
  /** The whole record, so that a design outlives changes of the design content. */
  readonly sticker: StickerJSON;
}

export function isStickerElementJSON(json: PageElementJSON): json is StickerElementJSON {
  return json.type === STICKER_ELEMENT_TYPE;
}

/** A sticker on a page. Automatic layout leaves it where it is. */
export class StickerElement extends PageElement {
  protected readonly additionalSupportedRestrictions: readonly string[] = [];

  private readonly sticker: Sticker;

  constructor(args: StickerElementArgs) {
    super(args);
    this.sticker = args.sticker;
  }

  static fromJSON(json: StickerElementJSON, baseURI?: URI | string | null): StickerElement {
    const sticker = Sticker.fromJSON(json.sticker, baseURI);
    // The built Sticker has to follow the spread, because it replaces the plain record under the
    // same key.
    return PageElement.fromBaseJSON(new StickerElement({ ...json, sticker }), json);
  }

  override toJSON(): StickerElementJSON {
    return { ...super.toJSON(), type: STICKER_ELEMENT_TYPE, sticker: this.sticker.toJSON() };
  }

  override getArgs(refreshId = false): StickerElementArgs {
    return { ...super.getArgs(refreshId), sticker: this.sticker };
  }

  getSticker(): Sticker {
    return this.sticker;
  }

  clone(_deep?: boolean, refreshId = false): StickerElement {
    const copy = new StickerElement(this.getArgs(refreshId));
    return this.createClone(copy).setRestrictions(this.getRestrictions());
  }

  /** The sticker keeps its shape, and its share of the page's area. */
  override getConversionScale(scaleX: number, scaleY: number): Point {
    // The geometric mean: a page twice as wide and equally high gives sqrt(2 * 1), about 1.414,
    // for both sides, so the sticker's area doubles as the page's does.
    const scale = Math.sqrt(scaleX * scaleY);
    return new Point(scale, scale);
  }

  createLayout(forPageGroup = false): StickerElementLayout {
    const stickerId = this.sticker.getId();
    return new StickerElementLayout({ ...this.createLayoutArgs(forPageGroup), stickerId });
  }

  override isUsingExternalResources(): boolean {
    return true;
  }
}
