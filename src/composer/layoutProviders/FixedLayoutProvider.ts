import { IllegalStateError } from "@/zirca/errors";
import type { Dimension } from "@/zirca/math/Dimension";
import { Length } from "@/zirca/math/Length";
import { equals } from "@/zirca/object";
import { PageLayout } from "../composition/layout/PageLayout";
import { PageLayoutGroup } from "../composition/layout/PageLayoutGroup";
import {
  PageLayoutProvider,
  type PageLayoutProviderJSON,
} from "../composition/layout/PageLayoutProvider";
import { PictureElementLayout } from "../composition/layout/PictureElementLayout";
import { TextElementLayout } from "../composition/layout/TextElementLayout";
import type { Page } from "../composition/Page";

const DEFAULT_PADDING = new Length(5, "vmin");
const DEFAULT_TEXT_HEIGHT = new Length(10, "vmin");
const DEFAULT_TEXT_MARGIN = new Length(5, "vmin");

export interface FixedLayoutProviderArgs {
  /** Between the picture and the net edges. */
  readonly padding?: Length | null;
  /** Of the caption; also its font size. */
  readonly textHeight?: Length | null;
  /** Between picture and caption. */
  readonly textMargin?: Length | null;
  /** Which of "polaroid", "cover" and "framed" are offered, in this order. */
  readonly layouts?: readonly string[] | null;
}

export interface FixedLayoutProviderJSON extends PageLayoutProviderJSON {
  readonly padding?: string | null;
  readonly textHeight?: string | null;
  readonly textMargin?: string | null;
  readonly layouts?: readonly string[] | null;
}

/** What tells one kind of fixed provider from the other. */
interface FixedLayoutKind {
  readonly type: string;
  readonly baseId: string;
  /** In messages. */
  readonly name: string;
  readonly defaultLayouts: readonly string[];
}

/** A slot that is centred across the page, in fractions of the net area. */
type Place = readonly [y: number, width: number, height: number];

export function readFixedLayoutArgs(json: FixedLayoutProviderJSON): FixedLayoutProviderArgs {
  const read = (length?: string | null) => (length == null ? null : Length.fromJSON(length));
  return {
    padding: read(json.padding),
    textHeight: read(json.textHeight),
    textMargin: read(json.textMargin),
    layouts: json.layouts,
  };
}

/** A few ways to show one picture that can't be moved, each with and without a caption. */
export abstract class FixedLayoutProvider extends PageLayoutProvider {
  private readonly padding: Length;
  private readonly textHeight: Length;
  private readonly textMargin: Length;
  private readonly layouts: readonly string[];

  constructor(
    private readonly kind: FixedLayoutKind,
    args: FixedLayoutProviderArgs,
  ) {
    super();
    this.padding = args.padding ?? DEFAULT_PADDING;
    this.textHeight = args.textHeight ?? DEFAULT_TEXT_HEIGHT;
    this.textMargin = args.textMargin ?? DEFAULT_TEXT_MARGIN;
    this.layouts = [...(args.layouts ?? kind.defaultLayouts)];
  }

  toJSON(): FixedLayoutProviderJSON {
    const { padding, textHeight, textMargin, layouts } = this;
    return {
      type: this.kind.type,
      ...(!padding.equals(DEFAULT_PADDING) && { padding: padding.toJSON() }),
      ...(!textHeight.equals(DEFAULT_TEXT_HEIGHT) && { textHeight: textHeight.toJSON() }),
      ...(!textMargin.equals(DEFAULT_TEXT_MARGIN) && { textMargin: textMargin.toJSON() }),
      ...(!equals(layouts, this.kind.defaultLayouts) && { layouts: [...layouts] }),
    };
  }

  getPageLayoutGroups(page: Page, result: PageLayoutGroup[] = []): PageLayoutGroup[] {
    for (const name of this.layouts) result.push(this.createGroup(name, page));
    return result;
  }

  protected getConstructorArgs(): FixedLayoutProviderArgs {
    const { padding, textHeight, textMargin, layouts } = this;
    return { padding, textHeight, textMargin, layouts };
  }

  /** What relative lengths are measured against. */
  protected getReferenceSize(page: Page): Dimension {
    return page.getSize();
  }

  private createGroup(name: string, page: Page): PageLayoutGroup {
    const id = `${this.kind.baseId}-${name}`;
    const [picturePlace, captionPlace] = this.getPlaces(name, page);
    const toBounds = ([y, width, height]: Place) => ({ x: 0.5, y, width, height, order: 0 });
    const picture = new PictureElementLayout({
      ...toBounds(picturePlace),
      restrictions: ["remove", "resize", "rotate", "move", "change-order"],
    });
    const caption = new TextElementLayout({
      ...toBounds(captionPlace),
      restrictions: ["resize", "rotate", "move", "change-order"],
      fontSize: this.textHeight.toMillimeters(this.getReferenceSize(page)),
      verticalAlignment: "middle",
      autoSizeMode: "scale-font",
      alignment: "center",
    });
    const layouts = [
      new PageLayout({ id, elements: [picture], restrictions: ["add-pictures"] }),
      new PageLayout({
        id: `${id}-with-text`,
        elements: [picture, caption],
        restrictions: ["add-pictures", "add-texts"],
      }),
    ];
    return new PageLayoutGroup(id, layouts, this);
  }

  private getPlaces(name: string, page: Page): [picture: Place, caption: Place] {
    const size = this.getReferenceSize(page);
    const net = page.getNetBounds();
    const width = 1 - (2 * this.padding.toMillimeters(size)) / net.getWidth();
    const padding = this.padding.toMillimeters(size) / net.getHeight();
    const text = this.textHeight.toMillimeters(size) / net.getHeight();
    const gap = this.textMargin.toMillimeters(size) / net.getHeight();
    const bottomLine: Place = [1 - padding - text / 2, width, text];
    switch (name) {
      case "polaroid":
        return [[(1 - text - gap) / 2, width, 1 - 2 * padding - text - gap], bottomLine];
      case "cover":
        return [[0.5, 1, 1], bottomLine];
      case "framed":
        return [
          [0.5, width, 1 - 2 * padding],
          [1 - padding - gap - text / 2, width - 2 * gap, text],
        ];
      default:
        throw new IllegalStateError(`Unknown ${this.kind.name} layout name: ${name}`);
    }
  }
}
