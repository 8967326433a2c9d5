import type { RectangleRecord } from "@/nuvel/core/geometry";
import { readList, readPoint, readSize, readText } from "./stored-values";
import type { View } from "./view";

interface TileRecord {
  readonly area: RectangleRecord;
  readonly location: string;
}

export interface ViewResourceRecord {
  readonly tiles: readonly TileRecord[];
}

export class ViewResourceTile {
  constructor(
    /** In the view. */
    private readonly area: nuvel.Rectangle,
    private readonly location: string,
  ) {}

  static fromObject({ area, location }: TileRecord): ViewResourceTile {
    const bounds = { ...readPoint(area).toObject(), ...readSize(area).toObject() };
    return new ViewResourceTile(nuvel.Rectangle.fromObject(bounds), readText("location", location));
  }

  getArea(): nuvel.Rectangle {
    return this.area;
  }

  /** With %SIZE%, %WIDTH% and %HEIGHT% to be filled in. */
  getUri(): string {
    return this.location;
  }

  toObject(): TileRecord {
    return { area: this.area.toObject(), location: this.location };
  }
}

/** An image of the product under or over the pages of a view, such as a calendar's days. */
export class ViewResource {
  private view: View | null = null;

  constructor(private readonly tiles: readonly ViewResourceTile[]) {}

  static fromObject({ tiles }: ViewResourceRecord): ViewResource {
    return new ViewResource(readList("tiles", tiles, ViewResourceTile));
  }

  getTiles(): readonly ViewResourceTile[] {
    return this.tiles;
  }

  getView(): View | null {
    return this.view;
  }

  setView(view: View): void {
    this.view = view;
  }

  clone(): ViewResource {
    return new ViewResource(this.tiles);
  }

  toObject(): ViewResourceRecord {
    return { tiles: this.tiles.map((tile) => tile.toObject()) };
  }
}
