import type { DimensionRecord } from "@/nuvel/core/geometry";
import { paths } from "../../core/paths";
import type { Element } from "../elements/element";
import type { PictureElement } from "../elements/picture-element";
import type { Page } from "../page/page";
import type { Composition } from "./composition";
import { Permissions, type PermissionsRecord } from "./permissions";
import { spreadPicture } from "./spread-picture";
import { readList, readSize, readText } from "./stored-values";
import { Tooltip, type TooltipRecord } from "./tooltip";
import { Transition, type TransitionRecord } from "./transition";
import { ViewPage, type ViewPageRecord } from "./view-page";
import { ViewResource, type ViewResourceRecord, ViewResourceTile } from "./view-resource";

export interface ViewRecord {
  readonly id: string;
  readonly size: DimensionRecord;
  readonly caption: string;
  readonly viewPages: readonly ViewPageRecord[];
  readonly templateId: string;
  readonly background?: ViewResourceRecord | null;
  readonly overlay?: ViewResourceRecord | null;
  readonly bleedOverlay?: ViewResourceRecord | null;
  readonly permissions?: PermissionsRecord;
  readonly mergePossible?: boolean;
  readonly rotatePossible?: boolean;
  readonly transition?: TransitionRecord;
  readonly clipPath?: string | null;
  readonly tooltips?: readonly TooltipRecord[];
  /** Old records only tell that the server has the image. */
  readonly backgroundPresent?: boolean;
  readonly overlayPresent?: boolean;
  readonly bleedOverlayPresent?: boolean;
}

let lastRevision = 0;

/** What the customer sees at once: a cover, a spread or a single sheet. */
export class View extends nuvel.Object {
  private composition: Composition | null = null;
  private revision = ++lastRevision;
  private readonly lastModified = Date.now();

  constructor(
    private readonly id: string,
    private readonly size: nuvel.Dimension,
    private readonly caption: string,
    private readonly viewPages: readonly ViewPage[],
    private readonly templateId = "",
    private readonly background: ViewResource | null = null,
    private readonly overlay: ViewResource | null = null,
    private readonly bleedOverlay: ViewResource | null = null,
    private readonly permissions = new Permissions(),
    private readonly mergePossible = false,
    private readonly rotatePossible = false,
    private readonly transition = new Transition(),
    private readonly clipPath: nuvel.graphics.Path | null = null,
    private readonly tooltips: readonly Tooltip[] = [],
  ) {
    super();
    for (const part of [...viewPages, background, overlay, bleedOverlay]) part?.setView(this);
  }

  static fromObject(record: ViewRecord): View {
    const size = readSize(record.size);
    const readResource = (kind: string, stored?: ViewResourceRecord | null, isPresent = false) => {
      if (stored) return ViewResource.fromObject(stored);
      return isPresent ? View.createServerViewResource(record.templateId, size, kind) : null;
    };
    return new View(
      readText("view id", record.id),
      size,
      String(record.caption ?? ""),
      readList("view pages", record.viewPages, ViewPage),
      record.templateId,
      readResource("background", record.background, record.backgroundPresent),
      readResource("overlay", record.overlay, record.overlayPresent),
      readResource("bleedoverlay", record.bleedOverlay, record.bleedOverlayPresent),
      Permissions.fromObject(record.permissions),
      Boolean(record.mergePossible),
      Boolean(record.rotatePossible),
      Transition.fromObject(record.transition),
      record.clipPath ? new nuvel.graphics.Path(record.clipPath) : null,
      readList("tooltips", record.tooltips ?? [], Tooltip),
    );
  }

  /** The image that the server keeps for a view template, over the whole view. */
  static createServerViewResource(templateId: string, size: nuvel.Dimension, kind: string) {
    const area = new nuvel.Rectangle(0, 0, size.getWidth(), size.getHeight());
    const location = paths.design.resourceImage(`qem:/views/${templateId}/${kind}`, "%SIZE%");
    return new ViewResource([new ViewResourceTile(area, location)]);
  }

  getId(): string {
    return this.id;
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

  getCaption(): string {
    return this.caption;
  }

  getTemplateId(): string {
    return this.templateId;
  }

  getBackground(): ViewResource | null {
    return this.background;
  }

  getOverlay(): ViewResource | null {
    return this.overlay;
  }

  getBleedOverlay(): ViewResource | null {
    return this.bleedOverlay;
  }

  getPermissions(): Permissions {
    return this.permissions;
  }

  isMergePossible(): boolean {
    return this.mergePossible;
  }

  isRotatePossible(): boolean {
    return this.rotatePossible;
  }

  getTransition(): Transition {
    return this.transition;
  }

  getClipPath(): nuvel.graphics.Path | null {
    return this.clipPath;
  }

  getTooltips(): readonly Tooltip[] {
    return this.tooltips;
  }

  getLastModified(): number {
    return this.lastModified;
  }

  /** Another number after every change, and that of no other view: previews are cached under it. */
  getRevision(): number {
    return this.revision;
  }

  override change(): this {
    this.revision = ++lastRevision;
    return super.change();
  }

  getComposition(): Composition {
    if (!this.composition) throw new nuvel.IllegalStateError("The view is in no composition");
    return this.composition;
  }

  setComposition(composition: Composition): void {
    this.composition = composition;
  }

  getIndex(): number {
    return this.getComposition().getViews().indexOf(this);
  }

  getPreviousView(): View | null {
    return this.getComposition().getViews()[this.getIndex() - 1] ?? null;
  }

  getNextView(): View | null {
    return this.getComposition().getViews()[this.getIndex() + 1] ?? null;
  }

  countPages(): number {
    return this.viewPages.length;
  }

  getPage(index: number): Page {
    return this.viewPages[index].getPage();
  }

  getPages(): Page[] {
    return this.viewPages.map((viewPage) => viewPage.getPage());
  }

  getViewPage(index: number): ViewPage {
    return this.viewPages[index];
  }

  getViewPages(): readonly ViewPage[] {
    return this.viewPages;
  }

  getViewPageAt(point: nuvel.Point): ViewPage | null {
    const contains = (viewPage: ViewPage) => {
      const [x, y] = [point.getX() - viewPage.getX(), point.getY() - viewPage.getY()];
      const page = viewPage.getPage();
      return x >= 0 && y >= 0 && x <= page.getWidth() && y <= page.getHeight();
    };
    return this.viewPages.find(contains) ?? null;
  }

  /** The topmost first. */
  getElementsAt(
    point: nuvel.Point,
    isHit = (element: Element, x: number, y: number) => element.contains(x, y),
  ): Element[] {
    const viewPage = this.getViewPageAt(point);
    if (!viewPage) return [];
    const [x, y] = [point.getX() - viewPage.getX(), point.getY() - viewPage.getY()];
    const elements = viewPage.getPage().getElements();
    return elements.filter((element) => isHit(element, x, y)).reverse();
  }

  isCover(): boolean {
    return this.getIndex() === 0 && this.getPages().some((page) => page.isCover());
  }

  /** The single page with which a book opens. */
  isFirstInner(): boolean {
    const index = this.getIndex();
    const [previous, next] = [this.getPreviousView(), this.getNextView()];
    const isNearEnd = index >= this.getComposition().countViews() - 2;
    if (index >= 2 || isNearEnd || !next || this.isCover()) return false;
    const count = this.countPages();
    if (previous) {
      const isRepeated =
        count === 1 && previous.countPages() === 1 && previous.getPage(0) === this.getPage(0);
      if (isRepeated && next.countPages() === 2) return true;
      if (!previous.isCover()) return false;
    }
    if (count > 1) return false;
    if (next.countPages() !== count) return true;
    return count === 1 && !next.getPage(0).getSize().equals(this.getPage(0).getSize());
  }

  /** The single page with which a book ends, however many spreads come before it. */
  isLastInner(): boolean {
    const previous = this.getPreviousView();
    if (!previous || this.getNextView() || this.countPages() !== 1) return false;
    return !previous.isCover() && previous.getWidthOfPages() > 1.5 * this.getWidthOfPages();
  }

  private getWidthOfPages(): number {
    return this.getPages().reduce((width, page) => width + page.getWidth(), 0);
  }

  /** One of the views between cover, first and last page, which may change places. */
  isInner(): boolean {
    return !this.isCover() && !this.isFirstInner() && !this.isLastInner();
  }

  isEmpty(): boolean {
    return this.getPages().every((page) => page.isEmpty());
  }

  /** Takes over a copy of the content of another view. A single page keeps its side in a spread. */
  fill(source: View): void {
    const sources = source.getPages();
    const isOnRight = sources.length === 1 && source.getViewPage(0).isRight();
    const offset = isOnRight ? this.countPages() - 1 : 0;
    this.getPages().forEach((page, i) => {
      const sourcePage = sources[i - offset];
      if (sourcePage) page.takeOver(sourcePage);
      else page.clear();
    });
  }

  clear(): void {
    for (const page of this.getPages()) page.clear();
  }

  /** Spreads the element's picture over all pages; without a picture they lose theirs. */
  setBackgroundPicture(element: PictureElement | null): void {
    if (element?.getPicture()) spreadPicture(this, element);
    else for (const page of this.getPages()) page.setBackgroundPicture(null);
  }

  clone(): View {
    return new View(
      this.id,
      this.size,
      this.caption,
      this.viewPages.map((viewPage) => viewPage.clone()),
      this.templateId,
      this.background?.clone(),
      this.overlay?.clone(),
      this.bleedOverlay?.clone(),
      this.permissions.clone(),
      this.mergePossible,
      this.rotatePossible,
      this.transition,
      this.clipPath,
      this.tooltips,
    );
  }

  toObject(): ViewRecord {
    return {
      id: this.id,
      size: this.size.toObject(),
      caption: this.caption,
      viewPages: this.viewPages.map((viewPage) => viewPage.toObject()),
      templateId: this.templateId,
      background: this.background?.toObject() ?? null,
      overlay: this.overlay?.toObject() ?? null,
      bleedOverlay: this.bleedOverlay?.toObject() ?? null,
      permissions: this.permissions.toObject(),
      mergePossible: this.mergePossible,
      rotatePossible: this.rotatePossible,
      transition: this.transition.toObject(),
      clipPath: this.clipPath?.toString() ?? null,
      tooltips: this.tooltips.map((tooltip) => tooltip.toObject()),
    };
  }
}
