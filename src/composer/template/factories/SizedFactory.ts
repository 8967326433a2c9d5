import { Dimension } from "@/zirca/math/Dimension";
import { Point } from "@/zirca/math/Point";

/** Fills in the settings of a factory that its parent has just made. */
export type Init<Factory> = (factory: Factory) => unknown;

/** Sets up a child factory and then appends it. */
export function add<Factory>(
  list: Pick<Factory[], "push">,
  factory: Factory,
  init?: Init<Factory>,
): void {
  init?.(factory);
  list.push(factory);
}

/** The base of the factories of things that have a size. */
export abstract class SizedFactory {
  constructor(
    public width: number,
    public height: number,
  ) {}

  get size(): Dimension {
    return new Dimension(this.width, this.height);
  }

  set size(size: Dimension) {
    this.setSize(size.getWidth(), size.getHeight());
  }

  setSize(width: number, height: number): this {
    this.width = width;
    this.height = height;
    return this;
  }
}

/** The base of the factories of things that also have a place. */
export abstract class PlacedFactory extends SizedFactory {
  x = 0;
  y = 0;

  get position(): Point {
    return new Point(this.x, this.y);
  }

  set position(position: Point) {
    this.setPosition(position.getX(), position.getY());
  }

  setPosition(x: number, y: number): this {
    this.x = x;
    this.y = y;
    return this;
  }
}
