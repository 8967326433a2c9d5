import type { DimensionRecord, PointRecord } from "@/nuvel/core/geometry";
import { ElementKind } from "../../records/design";
import { ElementErrorProblem } from "../checks/problems";
import { setProblem } from "../checks/set-problem";
import type { Composition } from "../model/composition";
import { Operation, Permissions, type PermissionsRecord } from "../model/permissions";
import { readNumber, readPoint, readSize } from "../model/stored-values";
import type { Layer } from "../page/layer";
import type { Page } from "../page/page";
import { getMoveOntoPage } from "./placing";

export const ElementType = ElementKind;
export type ElementType = (typeof ElementType)[keyof typeof ElementType];

export const ElementError = {
  UNRESOLVED_PICTURE: "UNRESOLVED_PICTURE",
  UNRESOLVED_TEXT_IMAGE_PICTURE: "UNRESOLVED_TEXT_IMAGE_PICTURE",
  MISSING_FONT: "MISSING_FONT",
} as const;

export interface ElementRecord {
  readonly type: ElementType;
  readonly id?: string | null;
  readonly position: PointRecord;
  readonly size: DimensionRecord;
  readonly rotation?: number;
  readonly permissions?: PermissionsRecord;
  readonly tags?: readonly string[];
  readonly mirrored?: boolean;
  readonly error?: string | null;
}

/** What elements of every kind are made with. */
export interface ElementProperties {
  readonly id?: string | null;
  /** The centre. */
  readonly position: nuvel.Point;
  /** Before the rotation. */
  readonly size: nuvel.Dimension;
  readonly rotation?: number;
  readonly permissions?: Permissions;
  readonly tags?: readonly string[];
  readonly mirrored?: boolean;
  /** One of `ElementError`, or a code of the server. */
  readonly error?: string | null;
}

export function readProperties(record: ElementRecord): ElementProperties {
  return {
    id: record.id,
    position: readPoint(record.position),
    size: readSize(record.size),
    rotation: readNumber("rotation", record.rotation ?? 0),
    permissions: Permissions.fromObject(record.permissions),
    tags: Array.from(record.tags ?? [], String),
    mirrored: Boolean(record.mirrored),
    error: record.error,
  };
}

const PROVIDED_TAG = "provided";
const LAYOUT_TAG = "layout";
/** Followed by what `getPlacer` returns. */
const PLACER_TAG = "placed-by:";
const MIN_LENGTH = 1;
/** Larger than any product. */
const MAX_LENGTH = 10_000;

/** Something that lies on a page. Copies keep the id, so it tells no element from another. */
export abstract class Element extends nuvel.Object {
  /** Every kind of element adds itself. */
  protected static readonly kinds = new Map<
    string,
    { fromObject(record: ElementRecord): Element }
  >();

  private readonly id: string;
  private position: nuvel.Point;
  private size: nuvel.Dimension;
  private rotation: number;
  private readonly permissions: Permissions;
  private tags: readonly string[];
  private mirrored: boolean;
  private error: string | null;
  private readonly validator: nuvel.validation.Validator = new nuvel.validation.Validator(this);
  private layer: Layer | null = null;
  private bounds: nuvel.graphics.Bounds2 | null = null;
  private boxBeforeMaximizing: nuvel.graphics.Box2 | null = null;
  private warningIconPos: nuvel.Point | null = null;
  private resizing = false;
  private updateDepth = 0;
  private hasPendingChange = false;

  constructor(
    private readonly type: ElementType,
    properties: ElementProperties,
  ) {
    super();
    this.id = properties.id ?? nuvel.UUID.randomUUID();
    this.position = properties.position;
    this.size = properties.size;
    this.rotation = properties.rotation ?? 0;
    this.permissions = properties.permissions ?? new Permissions();
    this.tags = properties.tags ?? [];
    this.mirrored = properties.mirrored ?? false;
    this.error = properties.error ?? null;
    this.permissions.onChanged().add(() => this.onPermissionsChanged().trigger(this));
  }

  static fromObject(record: ElementRecord): Element {
    const kind = Element.kinds.get(record.type);
    if (!kind) throw new nuvel.TypeError(`Unknown composition element type: ${record.type}`);
    return kind.fromObject(record);
  }

  abstract clone(): Element;

  /** For a copy. */
  protected getProperties(): ElementProperties {
    const { id, position, size, rotation, tags, mirrored, error } = this;
    const permissions = this.permissions.clone();
    return { id, position, size, rotation, permissions, tags, mirrored, error };
  }

  toObject(): ElementRecord {
    return {
      type: this.type,
      id: this.id,
      position: this.position.toObject(),
      size: this.size.toObject(),
      rotation: this.rotation,
      permissions: this.permissions.toObject(),
      tags: this.tags,
      mirrored: this.mirrored,
      error: this.error,
    };
  }

  /** Returns a function that brings the present state back, for undo. */
  remember(): () => void {
    const { position, size, rotation, tags, mirrored, error, boxBeforeMaximizing } = this;
    const permissions = this.permissions.getExplicitPermissions();
    return () => {
      this.tags = tags;
      this.place(position, size, rotation);
      this.setMirrored(mirrored);
      this.setError(error);
      this.permissions.setExplicitPermissions(permissions);
      this.boxBeforeMaximizing = boxBeforeMaximizing;
    };
  }

  onPermissionsChanged(): nuvel.ListenerList<Element> {
    return nuvel.listOf(this, "onPermissionsChanged");
  }

  /** Changes until `endUpdate` are validated and announced once. */
  beginUpdate(): void {
    this.updateDepth++;
  }

  endUpdate(): void {
    this.updateDepth = Math.max(0, this.updateDepth - 1);
    if (this.hasPendingChange) this.change();
  }

  override change(): this {
    this.hasPendingChange = this.updateDepth > 0;
    if (!this.hasPendingChange) {
      this.validator.validate();
      this.announce();
    }
    return this;
  }

  protected announce(): void {
    super.change();
  }

  getValidator(): nuvel.validation.Validator {
    return this.validator;
  }

  validate(validator: nuvel.validation.Validator): void {
    setProblem(validator, "error", this.error !== null, () => new ElementErrorProblem(this));
  }

  getType(): ElementType {
    return this.type;
  }

  getId(): string {
    return this.id;
  }

  getTags(): readonly string[] {
    return this.tags;
  }

  /** Provided elements belong to the product: they outlast layouts and are not copied to other pages. */
  isProvided(): boolean {
    return this.tags.includes(PROVIDED_TAG);
  }

  markAsProvided(): void {
    this.setTag(PROVIDED_TAG, true);
  }

  /** Whether the customer has added it, or written it. Such elements outlast layouts too. */
  isOwn(): boolean {
    return !this.isEmpty() && !this.isProvided() && !this.tags.includes(LAYOUT_TAG);
  }

  /** An element that came with a layout, or with the product's template, is no longer wanted in the next layout. */
  setOwn(isOwn: boolean): void {
    this.setTag(LAYOUT_TAG, !isOwn);
  }

  /** Who has put it where it lies: "template", "editor", or the URI of a layout. Null for the customer. */
  getPlacer(): string | null {
    const tag = this.tags.find((each) => each.startsWith(PLACER_TAG));
    return tag?.slice(PLACER_TAG.length) ?? null;
  }

  setPlacer(placer: string | null): void {
    const others = this.tags.filter((each) => !each.startsWith(PLACER_TAG));
    this.tags = placer === null ? others : [...others, PLACER_TAG + placer];
  }

  /** Whether the customer has added it, rather than filled a place of a template or layout. */
  isAdded(): boolean {
    return this.isOwn() && [null, "editor"].includes(this.getPlacer());
  }

  private setTag(tag: string, isSet: boolean): void {
    if (isSet === this.tags.includes(tag)) return;
    this.tags = isSet ? [...this.tags, tag] : this.tags.filter((other) => other !== tag);
  }

  /** Whether it is a frame that waits for its content. */
  isEmpty(): boolean {
    return false;
  }

  /** Whether it fills its box, so that its edges are seen without an outline. */
  isOpaque(): boolean {
    return false;
  }

  getError(): string | null {
    return this.error;
  }

  setError(error: string | null): void {
    if (error === this.error) return;
    this.error = error;
    this.change();
  }

  getLayer(): Layer | null {
    return this.layer;
  }

  /** Called by the layer, also when that comes to another page. */
  setLayer(layer: Layer | null): void {
    this.layer = layer;
    this.validator.setParent(this.getPage()?.getValidator() ?? null);
    if (this.getPage()) this.validator.validate();
  }

  getIndex(): number {
    return this.layer?.indexOfElement(this) ?? -1;
  }

  remove(): void {
    this.layer?.removeElement(this);
  }

  sendToBack(): void {
    this.layer?.insertElement(this, 0);
  }

  bringToFront(): void {
    this.layer?.appendElement(this);
  }

  getPage(): Page | null {
    return this.layer?.getPage() ?? null;
  }

  getComposition(): Composition | null {
    return this.getPage()?.getComposition() ?? null;
  }

  getCartItem(): qem.cart.CompositionCartItem | null {
    return this.getComposition()?.getCartItem() ?? null;
  }

  getProduct(): qem.portfolio.Product | null {
    return this.getCartItem()?.getProduct() ?? null;
  }

  getPermissions(): Permissions {
    return this.permissions;
  }

  protected isAllowed(operation: Operation): boolean {
    return this.permissions.isAllowed(operation);
  }

  isMoveAllowed(): boolean {
    return this.isAllowed(Operation.MOVE);
  }

  isResizeAllowed(): boolean {
    return this.isAllowed(Operation.RESIZE);
  }

  isRotateAllowed(): boolean {
    return this.isAllowed(Operation.ROTATE);
  }

  /** Only what could be added again. */
  isDeleteAllowed(): boolean {
    return !this.isProvided() && (this.getPage()?.allowsElementType(this.type) ?? true);
  }

  /** Whether there is anything that the customer may do with it. */
  isSelectable(): boolean {
    return (
      this.isMoveAllowed() ||
      this.isResizeAllowed() ||
      this.isRotateAllowed() ||
      this.isDeleteAllowed()
    );
  }

  getPosition(): nuvel.Point {
    return this.position;
  }

  getX(): number {
    return this.position.getX();
  }

  getY(): number {
    return this.position.getY();
  }

  getSize(): nuvel.Dimension {
    return this.size;
  }

  getWidth(): number {
    return this.size.getWidth();
  }

  getHeight(): number {
    return this.size.getHeight();
  }

  getRotation(): number {
    return this.rotation;
  }

  setPosition(position: nuvel.Point): void;
  setPosition(x: number, y: number): void;
  setPosition(x: nuvel.Point | number, y = 0): void {
    this.place(typeof x === "number" ? new nuvel.Point(x, y) : x, this.size, this.rotation);
  }

  setSize(size: nuvel.Dimension): void;
  setSize(width: number, height: number): void;
  setSize(width: nuvel.Dimension | number, height = 0): void {
    const size = typeof width === "number" ? new nuvel.Dimension(width, height) : width;
    this.place(this.position, size, this.rotation);
  }

  setRotation(rotation: number): void {
    this.place(this.position, this.size, rotation);
  }

  /** A copy, for gestures and undo. */
  getBox(): nuvel.graphics.Box2 {
    const { Box2 } = nuvel.graphics;
    return new Box2(this.getX(), this.getY(), this.getWidth(), this.getHeight(), this.rotation);
  }

  /** Without regard to permissions and limits. */
  setBox({ x, y, width, height, rotation }: nuvel.graphics.Box2): void {
    this.place(new nuvel.Point(x, y), new nuvel.Dimension(width, height), rotation);
  }

  private place(position: nuvel.Point, size: nuvel.Dimension, rotation: number): void {
    if (position.equals(this.position) && size.equals(this.size) && rotation === this.rotation) {
      return;
    }
    this.position = position;
    this.size = size;
    this.rotation = rotation;
    this.bounds = null;
    this.change();
  }

  /** Shared between calls: not to be changed. */
  getBounds(): nuvel.graphics.Bounds2 {
    this.bounds ??= this.getBox().getBounds();
    return this.bounds;
  }

  /** Top left, top right, bottom right and bottom left of the element's own frame, on the page. */
  getPolygon(): nuvel.graphics.Polygon2 {
    return this.getBox().toPolygon();
  }

  contains(pageX: number, pageY: number): boolean {
    return this.getBox().contains(pageX, pageY);
  }

  isMirrored(): boolean {
    return this.mirrored;
  }

  setMirrored(mirrored: boolean): void {
    if (mirrored === this.mirrored) return;
    this.mirrored = mirrored;
    this.change();
  }

  mirror(): void {
    this.setMirrored(!this.mirrored);
  }

  getMinWidth(_height?: number): number {
    return MIN_LENGTH;
  }

  getMinHeight(_width?: number): number {
    return MIN_LENGTH;
  }

  getMaxWidth(_height?: number): number {
    const page = this.getPage();
    return page ? 2 * page.getSize().getMaximum() : MAX_LENGTH;
  }

  getMaxHeight(_width?: number): number {
    return this.getMaxWidth();
  }

  /** Brings the size within the element's limits. */
  correctSize(): void {
    const { clamp } = nuvel.math;
    const { width, height } = this.size.toObject();
    this.setSize(
      clamp(width, this.getMinWidth(height), this.getMaxWidth(height)),
      clamp(height, this.getMinHeight(width), this.getMaxHeight(width)),
    );
  }

  /** The direction names the edge or corner that stays in place; without one the centre stays. */
  resizeTo(width: number, height: number, direction?: nuvel.Direction | null): void {
    if (width === this.getWidth() && height === this.getHeight()) return;
    const anchor = direction ?? nuvel.Direction.CENTER;
    const size = this.limitSize(width, height, anchor);
    this.setBox(this.getBox().resizeTo(size.getWidth(), size.getHeight(), anchor));
  }

  private limitSize(width: number, height: number, anchor: nuvel.Direction): nuvel.Dimension {
    const { Dimension, Direction, math } = nuvel;
    if (Direction.isHorizontal(anchor)) {
      const limited = math.clamp(width, this.getMinWidth(height), this.getMaxWidth(height));
      return new Dimension(limited, height);
    }
    if (Direction.isVertical(anchor)) {
      const limited = math.clamp(height, this.getMinHeight(width), this.getMaxHeight(width));
      return new Dimension(width, limited);
    }
    const largest = this.size.contain(this.getMaxWidth(), this.getMaxHeight()).getSize();
    if (width > largest.getWidth() || height > largest.getHeight()) return largest;
    const smallest = this.size.cover(this.getMinWidth(), this.getMinHeight()).getSize();
    if (width < smallest.getWidth() || height < smallest.getHeight()) return smallest;
    return new Dimension(width, height);
  }

  /** After the customer has put it somewhere. */
  placeByHand(): void {
    this.setPlacer(null);
    this.correctPlacing();
  }

  /** Keeps enough of the element on its page to get hold of it again. */
  correctPlacing(): void {
    const page = this.getPage();
    if (!page) return;
    const { x, y } = getMoveOntoPage(this.getPolygon(), this.rotation !== 0, page.getSize());
    this.setPosition(this.getX() + x, this.getY() + y);
  }

  /** Takes as much of the given box as permissions and limits allow. */
  setup(x: number, y: number, width: number, height: number, rotation: number): void {
    if (this.isMoveAllowed()) this.setPosition(x, y);
    if (this.isResizeAllowed()) {
      this.setSize(
        Math.max(width, this.getMinWidth(height)),
        Math.max(height, this.getMinHeight(width)),
      );
    }
    if (this.isRotateAllowed()) this.setRotation(rotation);
    this.correctSize();
    this.placeByHand();
  }

  /** Whether it covers its page exactly. */
  isMaximized(): boolean {
    const size = this.getPage()?.getSize();
    if (!size?.equals(this.size) || this.rotation !== 0) return false;
    return this.getX() === size.getWidth() / 2 && this.getY() === size.getHeight() / 2;
  }

  maximize(): void {
    const size = this.getPage()?.getSize();
    if (!size || this.isMaximized()) return;
    this.boxBeforeMaximizing = this.getBox();
    this.place(new nuvel.Point(size.getWidth() / 2, size.getHeight() / 2), size, 0);
  }

  unmaximize(): void {
    if (this.isMaximized()) this.setBox(this.boxBeforeMaximizing ?? this.getBox().scale(2 / 3));
  }

  /** Whether a gesture is resizing it. */
  isResizing(): boolean {
    return this.resizing;
  }

  setResizing(resizing: boolean): void {
    this.resizing = resizing;
  }

  /** The centre of the warning icon on the page, as it was last drawn. */
  getWarningIconPos(): nuvel.Point | null {
    return this.warningIconPos;
  }

  setWarningIconPos(position: nuvel.Point | null): void {
    this.warningIconPos = position;
  }
}

/** Whether an angle lies nearer to upright than to level. */
export function isQuarterTurn(radians: number): boolean {
  return Math.round(radians / (Math.PI / 2)) % 2 !== 0;
}
