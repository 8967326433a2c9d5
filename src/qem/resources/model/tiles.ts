import { Dimension, type DimensionRecord, Insets, Point, Rectangle } from "@/nuvel/core/geometry";
import { Direction } from "@/nuvel/core/geometry/direction";
import { register } from "@/nuvel/core/registry";

/** Effects are drawn for this many pixels an inch. */
const MILLIMETRES_PER_PIXEL = 25.4 / 300;

const suffixes = new Map<Direction, string>([
  [Direction.NORTH, "N"],
  [Direction.SOUTH, "S"],
  [Direction.WEST, "W"],
  [Direction.EAST, "E"],
  [Direction.NORTH_WEST, "NW"],
  [Direction.NORTH_EAST, "NE"],
  [Direction.SOUTH_WEST, "SW"],
  [Direction.SOUTH_EAST, "SE"],
]);

/** One of the nine patches of a tile set. */
export class Tile {
  static {
    register(this, "qem.resources.Tile");
  }

  constructor(
    private readonly tiles: Tiles,
    private readonly position: Direction,
  ) {}

  getTiles(): Tiles {
    return this.tiles;
  }

  getPosition(): Direction {
    return this.position;
  }

  /** Ends the URI of the tile's picture. */
  getSuffix(): string {
    return suffixes.get(this.position) ?? "C";
  }

  /** Corners keep their printed size; what lies between them is stretched. Millimetres. */
  getArea(width: number, height: number): Rectangle {
    const { position } = this;
    const border = this.tiles.getBorder();
    const [left, top] = [border.getLeft(), border.getTop()];
    const [right, bottom] = [border.getRight(), border.getBottom()];
    const [x, w] =
      position & Direction.WEST
        ? [0, left]
        : position & Direction.EAST
          ? [width - right, right]
          : [left, Math.max(0, width - right - left)];
    const [y, h] =
      position & Direction.NORTH
        ? [0, top]
        : position & Direction.SOUTH
          ? [height - bottom, bottom]
          : [top, Math.max(0, height - bottom - top)];
    return new Rectangle(x, y, w, h);
  }
}

/** How the pictures of a tile set are drawn: in quarter turns, and mirrored. */
interface TransformationRecord {
  readonly orientation?: string;
  readonly mirroring?: boolean;
}

export interface TilesRecord {
  /** Pixels. */
  readonly originalBitmapDimension: DimensionRecord;
  /** Fractions of the bitmap. */
  readonly topHeight: number;
  readonly leftWidth: number;
  readonly bottomHeight: number;
  readonly rightWidth: number;
  readonly tileUsage: number;
  readonly transformationSpace?: TransformationRecord | null;
}

const rotations: Readonly<Record<string, number>> = { RIGHT: 1, DOWN: 2, LEFT: 3 };

type TilesArguments = readonly [
  size: Dimension,
  splitting: Insets,
  usage: number,
  rotation: number,
  mirroring: boolean,
];

function readTiles(record: TilesRecord): TilesArguments {
  const { topHeight, leftWidth, bottomHeight, rightWidth, transformationSpace } = record;
  return [
    Dimension.fromObject(record.originalBitmapDimension),
    new Insets(Number(topHeight), Number(leftWidth), Number(bottomHeight), Number(rightWidth)),
    record.tileUsage,
    rotations[transformationSpace?.orientation ?? ""] ?? 0,
    transformationSpace?.mirroring ?? false,
  ];
}

/** A bitmap in nine patches, of which some may be missing, that fits elements of every size. */
export class Tiles {
  static {
    register(this, "qem.resources.Tiles");
  }

  static readonly USAGE_CORNERS = 1;
  static readonly USAGE_SIDES = 2;
  static readonly USAGE_CENTER = 4;

  private readonly tiles: readonly Tile[];

  constructor(
    /** Pixels at 300 dots an inch. */
    private readonly size: Dimension,
    /** The borders as fractions of the bitmap's width and height. */
    private readonly splitting: Insets,
    private readonly usage: number,
    /** Quarter turns. */
    private readonly rotation: number,
    private readonly mirroring: boolean,
    private readonly prefix: string,
    private readonly uri: string,
  ) {
    const { NORTH_WEST, SOUTH_WEST, NORTH_EAST, SOUTH_EAST } = Direction;
    const { WEST, EAST, NORTH, SOUTH, CENTER } = Direction;
    const positions = [
      ...(usage & Tiles.USAGE_CORNERS ? [NORTH_WEST, SOUTH_WEST, NORTH_EAST, SOUTH_EAST] : []),
      ...(usage & Tiles.USAGE_SIDES ? [WEST, EAST, NORTH, SOUTH] : []),
      ...(usage & Tiles.USAGE_CENTER ? [CENTER] : []),
    ];
    this.tiles = positions.map((position) => new Tile(this, position));
  }

  getTiles(): readonly Tile[] {
    return this.tiles;
  }

  getSize(): Dimension {
    return this.size;
  }

  getSplitting(): Insets {
    return this.splitting;
  }

  /** The widths of the border patches in millimetres. */
  getBorder(): Insets {
    const width = this.size.getWidth() * MILLIMETRES_PER_PIXEL;
    const height = this.size.getHeight() * MILLIMETRES_PER_PIXEL;
    const { splitting } = this;
    return new Insets(
      splitting.getTop() * height,
      splitting.getLeft() * width,
      splitting.getBottom() * height,
      splitting.getRight() * width,
    );
  }

  getUsage(): number {
    return this.usage;
  }

  getRotation(): number {
    return this.rotation;
  }

  getMirroring(): boolean {
    return this.mirroring;
  }

  /** The folder of the tiles' pictures below the effect's URI. */
  getPrefix(): string {
    return this.prefix;
  }

  getUri(): string {
    return this.uri;
  }
}

/** Lies over the picture. */
export class Overlay extends Tiles {
  static {
    register(this, "qem.resources.Overlay");
  }

  static fromObject(record: TilesRecord, uri: string): Overlay {
    return new Overlay(...readTiles(record), "overlay", uri);
  }
}

/** Lets the picture show only where it has pixels. */
export class Cutmask extends Tiles {
  static {
    register(this, "qem.resources.Cutmask");
  }

  static fromObject(record: TilesRecord, uri: string): Cutmask {
    return new Cutmask(...readTiles(record), "cutmask", uri);
  }
}

export interface ShadowRecord extends TilesRecord {
  /** Millimetres. */
  readonly shiftX: number;
  readonly shiftY: number;
  readonly opacity?: number;
}

/** Lies under the picture, moved in the page's directions however the element is turned. */
export class Shadow extends Tiles {
  static {
    register(this, "qem.resources.Shadow");
  }

  constructor(
    size: Dimension,
    splitting: Insets,
    usage: number,
    rotation: number,
    mirroring: boolean,
    private readonly shift: Point,
    private readonly opacity: number,
    uri: string,
  ) {
    super(size, splitting, usage, rotation, mirroring, "shadow", uri);
  }

  getOffsetX(): number {
    return this.shift.getX();
  }

  getOffsetY(): number {
    return this.shift.getY();
  }

  getOpacity(): number {
    return this.opacity;
  }

  static fromObject(record: ShadowRecord, uri: string): Shadow {
    const shift = new Point(Number(record.shiftX), Number(record.shiftY));
    return new Shadow(...readTiles(record), shift, Number(record.opacity) || 1, uri);
  }
}
