import { type ElementRef, Injectable, inject, signal } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import { clamp } from "@/zirca/math";
import { Element } from "@/zirca-ui/Element";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";
import { ClosablePanelService } from "../../services/ClosablePanelService";
import { PanelService } from "../core/PanelService";
import {
  type PanelComponentDescriptor,
  type PanelComponentIdentifier,
  panelComponents,
} from "./panelComponents";

const getMaxSidebarWidth = () => document.body.clientWidth / 3;

/** Which panel the newer editors show, and how wide their sidebar is. Widths are CSS pixels. */
@Injectable({ providedIn: "root" })
export class EditorUIService {
  private readonly closablePanels = inject(ClosablePanelService);
  private readonly panels = inject(PanelService);

  /** A drag up to here collapses the sidebar. */
  readonly sidebarMinBreak = 105;
  readonly expandedSidebarMinWidth = 200;
  readonly collapsedSidebarWidth = 58;
  expandedSidebarLastWidth = 300;
  readonly isSidebarCollapsed$ = new BehaviorSubject(false);
  readonly sidebarWidth$ = new BehaviorSubject(this.expandedSidebarLastWidth);
  isCurrentlyResizingSidebar = false;
  /** Design content is being dragged onto the page. */
  isCurrentlyDragging = false;
  /** The user has collapsed the sidebar: it expands only for as long as a panel is open. */
  private _collapseSidebarOnClosed = false;
  private _preventCollapsedSidebar = false;

  readonly panelComponentDescriptors = panelComponents;
  /** Kept by the frame: a container shows the active panel, or is still sliding out with it. */
  isPanelOnScreen = false;
  // Signals, because containers report their closing while screens are being checked.
  private readonly descriptor = signal<PanelComponentDescriptor | null>(null);
  private readonly isOpen = signal(false);

  constructor() {
    window.addEventListener("resize", () => this.handleWindowResize());
    this.closablePanels.onPanelOpen$.subscribe((isOpen) => {
      if (!isOpen && this.wantsCollapse) this.setCollapsed(true);
    });
  }

  /** It stays while its panel slides out. */
  get activePanelDescriptor(): PanelComponentDescriptor | null {
    return this.descriptor();
  }

  set activePanelDescriptor(descriptor: PanelComponentDescriptor | null) {
    this.descriptor.set(descriptor);
  }

  get panelOpen(): boolean {
    return this.isOpen();
  }

  get isCollapsed(): boolean {
    return this.isSidebarCollapsed$.value;
  }

  get preventCollapsedSidebar(): boolean {
    return this._preventCollapsedSidebar;
  }

  set preventCollapsedSidebar(prevent: boolean) {
    this._preventCollapsedSidebar = prevent;
    if (prevent) this.expandDesktopControls();
  }

  getPanelDescriptor(identifier: PanelComponentIdentifier): PanelComponentDescriptor | undefined {
    return this.panelComponentDescriptors.find((each) => each.identifier === identifier);
  }

  openUiPanel(identifier: PanelComponentIdentifier, force = false): void {
    const descriptor = this.getPanelDescriptor(identifier);
    if (!descriptor) {
      console.warn(`Identifier ${identifier} is not registered!`);
      return;
    }
    const active = this.activePanelDescriptor;
    if (!force && (active?.identifier === identifier || active?.preventOpeningPanels)) return;
    this.closablePanels.closeAllPanels();
    this.openPanel(descriptor);
  }

  openPanel(descriptor: PanelComponentDescriptor): void {
    this.activePanelDescriptor = descriptor;
    this.isOpen.set(true);
    this.expandDesktopControls();
  }

  closePanel(): void {
    this.isOpen.set(false);
    // No container will report the end of the closing.
    if (!this.isPanelOnScreen) this.activePanelDescriptor = null;
    this.closablePanels.closeAllPanels();
  }

  handlePanelOpen(): void {
    this.expandDesktopControls();
  }

  handlePanelClosed(): void {
    if (this.closablePanels.hasOpenPanel || this.panels.hasOpenPanels()) return;
    this.collapseDesktopControls();
  }

  expandDesktopControls(): void {
    this.expandedSidebarLastWidth = clamp(
      this.expandedSidebarLastWidth,
      this.expandedSidebarMinWidth,
      getMaxSidebarWidth(),
    );
    this.setCollapsed(false);
  }

  collapseDesktopControls(): void {
    if (!this.wantsCollapse) return;
    this.setCollapsed(true);
    this.closePanel();
  }

  toggleDesktopControlsWidth(): void {
    this._collapseSidebarOnClosed = !this.isCollapsed && !this.preventCollapsedSidebar;
    if (this._collapseSidebarOnClosed) this.collapseDesktopControls();
    else this.expandDesktopControls();
  }

  initDesktopControlsResizer(elementRef?: ElementRef<HTMLElement> | null): void {
    if (!elementRef) return;
    const handle = elementRef.nativeElement;
    const toggle = handle.querySelector<HTMLElement>(".panelExpandToggle");
    if (toggle) {
      Element.from(toggle).onPointerDown.connect((press) => press.stopImmediatePropagation());
    }
    Element.from(handle).onPointerDown.connect((press) => {
      this.isCurrentlyResizingSidebar = true;
      press.onPointerMove.connect(this.resizeDesktopControls, this);
      press.onPointerEnd.connect(() => {
        document.body.style.cursor = "";
        this.isCurrentlyResizingSidebar = false;
      });
    });
  }

  resizeDesktopControls(move: Pick<PointerEvent, "isTouch" | "getPosition">): void {
    if (move.isTouch()) return;
    const x = move.getPosition().getX();
    if (x > this.expandedSidebarMinWidth && x < getMaxSidebarWidth()) {
      this.setExpandedWidth(x);
    } else if (x <= this.sidebarMinBreak && !this.isCollapsed && !this.preventCollapsedSidebar) {
      this._collapseSidebarOnClosed = true;
      this.collapseDesktopControls();
    }
    if (x > this.sidebarMinBreak && this.isCollapsed) {
      this._collapseSidebarOnClosed = false;
      this.setCollapsed(false);
    }
  }

  handleWindowResize(): void {
    const limit = getMaxSidebarWidth();
    const isTooWide = this.sidebarWidth$.value > Math.min(limit, this.expandedSidebarLastWidth);
    if (limit > this.expandedSidebarMinWidth && isTooWide) this.setExpandedWidth(limit);
  }

  private get wantsCollapse(): boolean {
    return this._collapseSidebarOnClosed && !this.preventCollapsedSidebar;
  }

  private setExpandedWidth(width: number): void {
    this.expandedSidebarLastWidth = width;
    this.sidebarWidth$.next(width);
  }

  private setCollapsed(collapsed: boolean): void {
    this.isSidebarCollapsed$.next(collapsed);
    this.sidebarWidth$.next(collapsed ? this.collapsedSidebarWidth : this.expandedSidebarLastWidth);
  }
}
