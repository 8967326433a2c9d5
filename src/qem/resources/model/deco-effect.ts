/*
 * Describes the effects drawn around pictures and picks the one that suits an element. Plain
 * records become objects through the static fromObject methods: a group builds its effects, and an
 * effect builds its tiles, hairline, paddings and limits. A caller with an element's size gets an
 * effect from the group, which tests its members in order, and then asks that effect for the area
 * left to the picture. The fields here are set once in the constructors, so the answers depend
 * only on the record and the size passed in.
 */
import { Color } from "@/nuvel/core/color";
import { type Dimension, Insets, type InsetsRecord, Rectangle } from "@/nuvel/core/geometry";
import { register } from "@/nuvel/core/registry";
import { Resource, type ResourceRecord } from "./resource";
import { Cutmask, Overlay, Shadow, type ShadowRecord, type TilesRecord } from "./tiles";

interface HairlineRecord {
  readonly color: string;
  /** Millimetres. */
  readonly width: number;
}

/** A thin line around the picture. */
export class Hairline {
  /**
   * Runs while the class is being defined. The name is a string of its own, so renaming the class
   * leaves it as it is.
   */
  static {
    register(this, "qem.resources.Hairline");
  }

  constructor(
    private readonly color: Color,
    private readonly width: number,
  ) {}

  getColor(): Color {
    return this.color;
  }

  getWidth(): number {
    return this.width;
  }

  static fromObject({ color, width }: HairlineRecord): Hairline {
    return new Hairline(Color.fromString(color), width);
  }
}

/**
 * Both bounds count as inside. The defaults replace only undefined; a null maximum would compare
 * as 0 and rule out every positive value. NaN is never within, even without limits.
 */
const isWithin = (value: number, minimum = 0, maximum = Number.POSITIVE_INFINITY) =>
  value >= minimum && value <= maximum;

/** Millimetres; what is absent sets no limit. */
interface SizeConstraintsRecord {
  readonly minWidth?: number;
  readonly maxWidth?: number;
  readonly minHeight?: number;
  readonly maxHeight?: number;
}

/** The sizes of elements for which an effect is drawn. */
export class SizeConstraints {
  static {
    register(this, "qem.resources.SizeConstraints");
  }

  constructor(private readonly limits: SizeConstraintsRecord) {}

  /**
   * Width and height are judged separately. With only minWidth 50, an element of 50 by 10 matches
   * and one of 49.9 by 10 does not.
   */
  matches(width: number, height: number): boolean {
    const { minWidth, maxWidth, minHeight, maxHeight } = this.limits;
    return isWithin(width, minWidth, maxWidth) && isWithin(height, minHeight, maxHeight);
  }

  /**
   * The default covers a record left out and the ?? covers an explicit null; both end as an empty
   * record, which matches every size from 0 up.
   */
  static fromObject(record: SizeConstraintsRecord | null = {}): SizeConstraints {
    return new SizeConstraints(record ?? {});
  }
}

/** Width divided by height. */
interface AspectRatioConstraintsRecord {
  readonly min?: number;
  readonly max?: number;
}

export class AspectRatioConstraints {
  static {
    register(this, "qem.resources.AspectRatioConstraints");
  }

  constructor(private readonly limits: AspectRatioConstraintsRecord) {}

  matches(width: number, height: number): boolean {
    // A landscape element of 60 by 40 has the ratio 1.5, the same element upright about 0.67. A
    // height of 0 gives Infinity, which passes only where max is absent, and 0 by 0 gives NaN,
    // which never passes.
    return isWithin(width / height, this.limits.min, this.limits.max);
  }

  static fromObject(record: AspectRatioConstraintsRecord | null = {}): AspectRatioConstraints {
    return new AspectRatioConstraints(record ?? {});
  }
}

/**
 * The data form of an effect. Only the URI and the group's id are needed here: absent flags are
 * read as false, absent parts as null, absent paddings as none and absent constraints as no limit.
 */
export interface DecoEffectRecord extends ResourceRecord {
  readonly groupId: string;
  readonly colorizationSupported?: boolean;
  readonly shadowSupported?: boolean;
  readonly shadowColorizationSupported?: boolean;
  readonly overlay?: TilesRecord | null;
  readonly shadow?: ShadowRecord | null;
  readonly cutmask?: TilesRecord | null;
  readonly hairline?: HairlineRecord | null;
  readonly relativePadding?: InsetsRecord | null;
  readonly absolutePadding?: InsetsRecord | null;
  readonly dimensionConstraints?: SizeConstraintsRecord | null;
  readonly aspectRatio?: AspectRatioConstraintsRecord | null;
}

/** A frame around a picture, or another effect on its edge. */
export class DecoEffect extends Resource {
  static {
    register(this, "qem.resources.DecoEffect");
  }

  constructor(
    uri: string,
    tags: readonly string[] | null | undefined,
    private readonly groupId: string,
    private readonly colorizationSupported: boolean,
    private readonly shadowSupported: boolean,
    private readonly shadowColorizationSupported: boolean,
    private readonly overlay: Overlay | null,
    private readonly shadow: Shadow | null,
    private readonly cutmask: Cutmask | null,
    private readonly hairline: Hairline | null,
    /** Fractions of the element's sides. */
    private readonly relativePadding: Insets,
    /** Millimetres. */
    private readonly absolutePadding: Insets,
    private readonly sizeConstraints: SizeConstraints,
    private readonly aspectRatioConstraints: AspectRatioConstraints,
  ) {
    super(uri, tags);
  }

  getGroupId(): string {
    return this.groupId;
  }

  isColorizationSupported(): boolean {
    return this.colorizationSupported;
  }

  isShadowSupported(): boolean {
    return this.shadowSupported;
  }

  isShadowColorizationSupported(): boolean {
    return this.shadowColorizationSupported;
  }

  getOverlay(): Overlay | null {
    return this.overlay;
  }

  getShadow(): Shadow | null {
    return this.shadow;
  }

  getCutmask(): Cutmask | null {
    return this.cutmask;
  }

  getHairline(): Hairline | null {
    return this.hairline;
  }

  /** What the effect takes of an element's sides, in millimetres as its size. */
  getPadding(width: number, height: number): Insets {
    // Top and bottom are fractions of the height, left and right of the width. For 100 by 50 with
    // 0.1 relative and 2 absolute on each side, top and bottom become 5 + 2 = 7, left and right 10
    // + 2 = 12.
    const { relativePadding: relative, absolutePadding } = this;
    return absolutePadding.add(
      new Insets(
        relative.getTop() * height,
        relative.getLeft() * width,
        relative.getBottom() * height,
        relative.getRight() * width,
      ),
    );
  }

  /** Where the picture shows in an element of that size. */
  getPictureArea(size: Dimension): Rectangle {
    // Continuing that example, an element of 100 by 50 leaves the picture 76 by 36, placed at 12,
    // 7 from the element's corner.
    const padding = this.getPadding(size.getWidth(), size.getHeight());
    const inner = size.subInsets(padding);
    // Paddings can exceed a small element, and the size is then held at 0 instead of going
    // negative. The corner isn't limited, so it may lie outside the element.
    return new Rectangle(
      padding.getLeft(),
      padding.getTop(),
      Math.max(0, inner.getWidth()),
      Math.max(0, inner.getHeight()),
    );
  }

  isMadeFor(width: number, height: number): boolean {
    // Both tests have to pass, so an effect can be limited to large elements and to upright ones
    // at once.
    return (
      this.sizeConstraints.matches(width, height) &&
      this.aspectRatioConstraints.matches(width, height)
    );
  }

  static fromObject(record: DecoEffectRecord): DecoEffect {
    // The effect's URI is handed on to its overlay, shadow and cutmask, whose records are read
    // together with it.
    const { uri, overlay, shadow, cutmask, hairline, relativePadding, absolutePadding } = record;
    return new DecoEffect(
      uri,
      record.tags,
      record.groupId,
      Boolean(record.colorizationSupported),
      Boolean(record.shadowSupported),
      Boolean(record.shadowColorizationSupported),
      overlay ? Overlay.fromObject(overlay, uri) : null,
      shadow ? Shadow.fromObject(shadow, uri) : null,
      cutmask ? Cutmask.fromObject(cutmask, uri) : null,
      hairline ? Hairline.fromObject(hairline) : null,
      relativePadding ? Insets.fromObject(relativePadding) : Insets.NONE,
      absolutePadding ? Insets.fromObject(absolutePadding) : Insets.NONE,
      SizeConstraints.fromObject(record.dimensionConstraints),
      AspectRatioConstraints.fromObject(record.aspectRatio),
    );
  }
}

/**
 * The order of the effects carries meaning: it decides between several that fit, and the first
 * also serves as the fallback.
 */
export interface DecoEffectGroupRecord {
  readonly id: string;
  readonly effects: readonly DecoEffectRecord[];
}

/** One effect to the customer: several drawings of it, each for elements of certain sizes and shapes. */
export class DecoEffectGroup {
  static {
    register(this, "qem.resources.DecoEffectGroup");
  }

  constructor(
    private readonly id: string,
    private readonly effects: readonly DecoEffect[],
  ) {}

  getId(): string {
    return this.id;
  }

  getEffects(): readonly DecoEffect[] {
    return this.effects;
  }

  /** For an element of that size in millimetres; the first effect when none is made for it. */
  getActiveEffect(width: number, height: number): DecoEffect | null {
    // Where the limits of two effects overlap, the earlier one wins. With a first effect up to
    // width 50 and a second from width 50, an element 50 wide gets the first.
    const fitting = this.effects.find((effect) => effect.isMadeFor(width, height));
    // Null comes back only for a group without effects, so callers have to expect it even though
    // there is a fallback.
    return fitting ?? this.effects[0] ?? null;
  }

  /**
   * Compares by identity: an effect read a second time from the same record is not found and gives
   * -1.
   */
  indexOf(effect: DecoEffect): number {
    return this.effects.indexOf(effect);
  }

  static fromObject({ id, effects }: DecoEffectGroupRecord): DecoEffectGroup {
    // The method is passed without its class, which works because fromObject names the classes it
    // creates and doesn't use this. It must also go on taking a single parameter, as map hands
    // over the index too.
    return new DecoEffectGroup(id, effects.map(DecoEffect.fromObject));
  }
}
