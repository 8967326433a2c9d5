import { IllegalArgumentError, IllegalStateError } from "@/zirca/errors";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { CellLayout } from "./CellLayout";

/** One cell of a grid. Merged cells form a rectangular group whose root is the top left one. */
export class Cell {
  private root: Cell | null = null;
  private children: Cell[] | null = null;
  private bounds: Rectangle | null = null;

  constructor(
    readonly layout: CellLayout,
    readonly x: number,
    readonly y: number,
  ) {}

  /** Connected to itself, the cell is a root again. */
  connectTo(root: Cell): void {
    if (root.layout !== this.layout)
      throw new IllegalArgumentError("Can't connect two cells from different layouts");
    this.bounds = null;
    this.root?.removeChild(this);
    this.root = root === this ? null : root;
    this.root?.addChild(this);
  }

  disconnect(): void {
    this.connectTo(this);
  }

  isRoot(): boolean {
    return this.root === null || this.children !== null;
  }

  isSingular(): boolean {
    return this.root === null && this.children === null;
  }

  getRoot(): Cell {
    return this.root ?? this;
  }

  getChildren(): readonly Cell[] {
    return this.children ?? [];
  }

  /** In cells. */
  getGroupBounds(): Rectangle {
    if (this.root) return this.root.getGroupBounds();
    this.bounds ??= this.getChildren().reduce(
      (bounds, child) => bounds.getUnion(new Rectangle(child.x, child.y, 1, 1)),
      new Rectangle(this.x, this.y, 1, 1),
    );
    return this.bounds;
  }

  addChild(child: Cell): void {
    this.children ??= [];
    this.children.push(child);
    this.bounds = null;
  }

  removeChild(child: Cell): void {
    if (!this.children) throw new IllegalStateError("Can't remove cell from non-root cell");
    if (!this.children.includes(child)) {
      throw new IllegalArgumentError("Can't remove cell from root cell that isn't its parent");
    }
    const others = this.children.filter((other) => other !== child);
    this.children = others.length > 0 ? others : null;
    this.bounds = null;
  }
}
