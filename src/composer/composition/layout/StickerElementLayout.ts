import {
  PageElementLayout,
  type PageElementLayoutArgs,
  type PageElementLayoutJSON,
  pageElementLayout,
  STICKER_ELEMENT_TYPE,
} from "./PageElementLayout";

export interface StickerElementLayoutArgs extends PageElementLayoutArgs {
  readonly stickerId: string;
}

export interface StickerElementLayoutJSON extends PageElementLayoutJSON {
  readonly stickerId: string;
}

/** The slot of a sticker of the design content; the page layout creates its element. */
@pageElementLayout(STICKER_ELEMENT_TYPE)
export class StickerElementLayout extends PageElementLayout {
  private readonly stickerId: string;

  constructor(args: StickerElementLayoutArgs) {
    super(args);
    this.stickerId = args.stickerId;
  }

  static override fromJSON(json: StickerElementLayoutJSON): StickerElementLayout {
    const { stickerId } = json;
    return new StickerElementLayout({ ...PageElementLayout.buildBaseArgs(json), stickerId });
  }

  override toJSON(): StickerElementLayoutJSON {
    return { ...super.toJSON(), type: STICKER_ELEMENT_TYPE, stickerId: this.stickerId };
  }

  getStickerId(): string {
    return this.stickerId;
  }
}
