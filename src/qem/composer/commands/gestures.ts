import type { CropableElement, Element, Layer, Page, ViewPage } from "../../composition";
import type { Editor } from "../editor/editor";
import { getPagesOf, PagesCommand } from "./pages-command";

/** A command that is run at every step of a gesture, with values that count from the gesture's start. */
export abstract class GestureCommand extends PagesCommand {
  /** Stays set when the gesture returns to its start, since that step must be shown too. */
  protected hasStarted = false;

  constructor(
    protected readonly elements: readonly Element[],
    pages = getPagesOf(elements),
  ) {
    super(pages, false);
  }

  getElements(): readonly Element[] {
    return this.elements;
  }

  override hasEffect(): boolean {
    return this.hasStarted;
  }
}

/** One element's share of a move. */
class ElementMove {
  private readonly start: nuvel.Point;
  private readonly page: Page;
  private readonly layer: Layer;
  private readonly index: number;

  constructor(private readonly element: Element) {
    const [page, layer] = [element.getPage(), element.getLayer()];
    if (!page) throw new nuvel.IllegalStateError("Page is not in a layer");
    if (!layer) throw new nuvel.IllegalStateError("Element is not in a layer");
    this.start = element.getPosition();
    this.page = page;
    this.layer = layer;
    this.index = element.getIndex();
  }

  run(x: number, y: number, target: Page | null, viewPages: ReadonlyMap<Page, ViewPage>): void {
    const { element } = this;
    const wanted = target ?? this.page;
    if (wanted !== element.getPage()) {
      if (wanted === this.page)
        this.layer.insertElement(element, Math.min(this.index, this.layer.countElements()));
      else if (element.isDeleteAllowed())
        wanted.getLayerForType(element.getType())?.appendElement(element);
    }
    const page = element.getPage();
    if (!page) throw new nuvel.IllegalStateError("Element has no page");
    const [from, to] = [viewPages.get(this.page), viewPages.get(page)];
    element.setPosition(
      this.start.getX() + x + (from && to ? from.getX() - to.getX() : 0),
      this.start.getY() + y + (from && to ? from.getY() - to.getY() : 0),
    );
    element.placeByHand();
  }
}

export class MoveElementsCommand extends GestureCommand {
  private readonly moves: readonly ElementMove[];
  private readonly viewPages: ReadonlyMap<Page, ViewPage>;
  private readonly startPage: Page | null | undefined;
  private x = 0;
  private y = 0;
  private target: Page | null = null;

  constructor(editor: Editor, elements: readonly Element[]) {
    super(elements, editor.getView()?.getPages());
    this.moves = elements.map((element) => new ElementMove(element));
    this.viewPages = new Map(
      editor
        .getView()
        ?.getViewPages()
        .map((each) => [each.getPage(), each]),
    );
    this.startPage = elements.at(-1)?.getPage();
  }

  /** Without a page the elements stay on the one that they have reached. */
  setTranslation(x: number, y: number, page?: Page | null): void {
    this.x = x;
    this.y = y;
    // A selection that lies on both pages keeps them until it is led to the other one.
    if (page) this.target = page === this.startPage ? null : page;
    this.hasStarted ||= x !== 0 || y !== 0;
  }

  getTranslationX(): number {
    return this.x;
  }

  getTranslationY(): number {
    return this.y;
  }

  protected override change(): void {
    for (const move of this.moves) move.run(this.x, this.y, this.target, this.viewPages);
  }
}

export class MoveElementCommand extends MoveElementsCommand {
  constructor(editor: Editor, element: Element) {
    super(editor, [element]);
  }
}

export class MoveElementContentCommand extends GestureCommand {
  private readonly start: nuvel.Rectangle;
  private x = 0;
  private y = 0;

  constructor(
    _editor: Editor,
    private readonly element: CropableElement,
  ) {
    super([element]);
    this.start = element.getEffectiveCropping();
  }

  /** In pixels of the picture as it is stored. */
  setTranslation(x: number, y: number): void {
    this.x = x;
    this.y = y;
    this.hasStarted ||= x !== 0 || y !== 0;
  }

  protected override change(): void {
    const { clamp } = nuvel.math;
    const { x, y, width, height } = this.start.toObject();
    const content = this.element.getContentSize();
    const crop = new nuvel.Rectangle(
      clamp(x - this.x, 0, content.getWidth() - width),
      clamp(y - this.y, 0, content.getHeight() - height),
      width,
      height,
    );
    this.element.setCropping(qem.io.Cropping.fromRectangle(crop, content));
  }
}

export class ZoomElementCommand extends GestureCommand {
  private readonly start: qem.io.Cropping | null;
  private percent = 0;

  constructor(
    _editor: Editor,
    private readonly element: CropableElement,
  ) {
    super([element]);
    this.start = element.getCropping();
  }

  setZoom(percent: number): void {
    this.percent = percent;
    this.hasStarted = true;
  }

  protected override change(): void {
    this.element.setCropping(this.start);
    this.element.setCropZoom(this.percent);
  }
}

export class ResizeElementsCommand extends GestureCommand {
  private readonly boxes: readonly nuvel.graphics.Box2[];
  private width = 0;
  private height = 0;

  /** The anchor is the side or corner that stays in place. */
  constructor(
    _editor: Editor,
    elements: readonly Element[],
    private readonly anchor: nuvel.Direction,
  ) {
    super(elements);
    this.boxes = elements.map((element) => element.getBox());
  }

  getAnchor(): nuvel.Direction {
    return this.anchor;
  }

  setResizeDelta(width: number, height: number): void {
    this.width = width;
    this.height = height;
    this.hasStarted ||= width !== 0 || height !== 0;
  }

  protected override change(): void {
    this.elements.forEach((element, i) => {
      const box = this.boxes[i];
      element.setResizing(!this.isFinalized());
      element.setBox(box);
      element.resizeTo(box.width + this.width, box.height + this.height, this.anchor);
      if (!this.isFinalized()) return;
      element.correctSize();
      element.placeByHand();
    });
  }
}

export class ResizeElementCommand extends ResizeElementsCommand {
  constructor(editor: Editor, element: Element, anchor: nuvel.Direction) {
    super(editor, [element], anchor);
  }
}

/** Turns each element about its own centre. */
export class RotateElementsCommand extends GestureCommand {
  private readonly rotations = this.elements.map((element) => element.getRotation());
  private angle = 0;

  setRotation(angle: number): void {
    this.angle = angle;
    this.hasStarted ||= angle !== 0;
  }

  protected override change(): void {
    this.elements.forEach((element, i) => {
      element.setRotation(nuvel.math.normalizeRadians(this.rotations[i] + this.angle));
      if (this.isFinalized()) element.placeByHand();
    });
  }
}
