import {
  Component,
  type ElementRef,
  effect,
  Input,
  inject,
  type OnDestroy,
  signal,
  ViewChild,
  ViewEncapsulation,
} from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { merge, type Observable, Subject } from "rxjs";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { BrandingService } from "../../services/branding/BrandingService";
import { CssUtilsService } from "../../services/platform/CssUtilsService";
import { holdBodyClasses } from "../../shared/directives/bodyClass";
import { MainNavigation } from "../../shared/header/MainNavigation";
import { NavigationHeader } from "../../shared/header/NavigationHeader";
import { OfflineNotification } from "../../shared/online/OfflineNotification";
import type { PanelEnd } from "../../shared/panels/AbstractPanel";
import { ModalConfirmBar } from "../../shared/panels/ModalConfirmBar";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { ConfirmationSlidingPanel } from "../panels/ConfirmationSlidingPanel";
import { ConfirmationSplitPanel } from "../panels/ConfirmationSplitPanel";
import type { Panel } from "../panels/Panel";
import { SlidingPanel } from "../panels/SlidingPanel";
import { TitledSlidingPanel } from "../panels/TitledSlidingPanel";
import { fadeInOutAnimation, slideInOutAnimation } from "./animations";
import { EditorUIService } from "./EditorUIService";
import { keepsWork, type PanelComponentDescriptor } from "./panelComponents";

type Container = "desktop" | "overlay" | "titled" | "bottom" | "side";
type Descriptor = PanelComponentDescriptor;

const current = <T>(state: Observable<T>) => toSignal(state, { requireSync: true });

/**
 * The frame around every newer editor. It lays out the editor's pieces for portrait, small landscape or desktop,
 * and shows the active panel in the container that suits the layout.
 */
@Component({
  selector: "composer3-editor-ui",
  imports: [
    AssetUrlPipe,
    ConfirmationSlidingPanel,
    ConfirmationSplitPanel,
    MainNavigation,
    MessagePipe,
    ModalConfirmBar,
    NavigationHeader,
    OfflineNotification,
    SlidingPanel,
    SvgIconComponent,
    TitledSlidingPanel,
  ],
  templateUrl: "./Composer3EditorUI.html",
  styleUrl: "./Composer3EditorUI.css",
  // Most rules are about what the editors put into the frame.
  encapsulation: ViewEncapsulation.None,
  animations: [fadeInOutAnimation, slideInOutAnimation],
  host: {
    "[class.EditorUI--desktop]": "isDesktop()",
    "[class.EditorUI--smallLandscape]": "isSmallLandscape()",
    "[class.EditorUI--resizing]": "ui.isCurrentlyResizingSidebar",
    "[style.--sidebar-width.px]": "sidebarWidth()",
  },
})
export class Composer3EditorUI implements OnDestroy {
  protected readonly ui = inject(EditorUIService);
  private readonly media = inject(CssUtilsService);

  /** The preview: only the main content and the portrait order panel stay. */
  @Input() mainContentAsFullscreen = false;
  @Input() controlsPosition = "right";
  @Input() confirmationSplitPanelMinHeight = 150;
  @Input() mobileLandscapePanelWidth = 225;
  @Input() mobileLandscapePanelMovesMainContent = true;
  @Input() navigationDisabled = false;
  @Input() mobileToolbarDisabled = false;
  @Input() desktopControlsDisabled = false;
  @Input() orderPanelDisabled = false;
  /** Shows the middle of the top bar outside the desktop layout too. */
  @Input() forceMainNavigation = false;
  @Input() mainContentBackgroundImageUrl?: string | null;
  @Input() blockingOfflineMode = false;

  readonly isPortrait$ = this.media.isPortrait$;
  readonly isLandscape$ = this.media.isLandscape$;
  readonly isXSmallPortrait$ = this.media.isXSmallPortrait$;
  readonly isSmallPortrait$ = this.media.isSmallPortrait$;
  readonly isSmallLandscape$ = this.media.isSmallLandscape$;
  readonly isDesktop$ = this.media.isMediumLandscape$;
  readonly isLargeWidth$ = this.media.isLargeWidth$;
  readonly isTouchDevice$ = this.media.isTouchDevice$;
  readonly screenSizeChange$ = merge(
    this.isXSmallPortrait$,
    this.isSmallPortrait$,
    this.isPortrait$,
    this.isSmallLandscape$,
    this.isDesktop$,
    this.isLargeWidth$,
  );
  readonly platform$ = inject(BrandingService).platformObservable;

  readonly isPortrait = current(this.isPortrait$);
  readonly isLandscape = current(this.isLandscape$);
  readonly isSmallPortrait = current(this.isSmallPortrait$);
  readonly isSmallLandscape = current(this.isSmallLandscape$);
  readonly isDesktop = current(this.isDesktop$);
  protected readonly platform = current(this.platform$);
  protected readonly sidebarWidth = current(this.ui.sidebarWidth$);
  protected readonly isCollapsed = current(this.ui.isSidebarCollapsed$);

  readonly onDesktopPanelOpen$ = new Subject<Descriptor>();
  readonly onMobilePanelOpen$ = new Subject<Descriptor>();
  readonly onPanelOpen$ = merge(this.onDesktopPanelOpen$, this.onMobilePanelOpen$);
  readonly onDesktopPanelAfterOpen$ = new Subject<Descriptor | null>();
  readonly onMobilePanelAfterOpen$ = new Subject<Descriptor | null>();
  readonly onPanelAfterOpen$ = merge(this.onDesktopPanelAfterOpen$, this.onMobilePanelAfterOpen$);
  readonly onDesktopPanelClose$ = new Subject<void>();
  /** True unless the user has cancelled. */
  readonly onMobilePanelClose$ = new Subject<boolean>();
  readonly onPanelClose$ = merge(this.onDesktopPanelClose$, this.onMobilePanelClose$);
  readonly onDesktopPanelAfterClose$ = new Subject<Descriptor | null>();
  readonly onMobilePanelAfterClose$ = new Subject<Descriptor | null>();
  readonly onPanelAfterClose$ = merge(
    this.onDesktopPanelAfterClose$,
    this.onMobilePanelAfterClose$,
  );

  @ViewChild("panelSlot", { static: true }) private panelSlot!: ElementRef<HTMLElement>;
  /** No other opens before this one has closed: a turned phone must not carry a panel over. */
  private readonly openContainer = signal<Container | null>(null);
  private panel: Panel | null = null;

  constructor() {
    this.ui.preventCollapsedSidebar = false;
    effect((onCleanup) => {
      if (this.isPortrait()) onCleanup(holdBodyClasses("has-editor-bars"));
    });
  }

  @Input()
  set preventCollapsedSidebar(prevent: boolean) {
    this.ui.preventCollapsedSidebar = prevent;
  }

  @ViewChild("resizer")
  protected set resizer(handle: ElementRef<HTMLElement> | undefined) {
    this.ui.initDesktopControlsResizer(handle);
  }

  get controlsOrder(): number | null {
    return this.controlsPosition === "right" ? null : -1;
  }

  get panelOpen(): boolean {
    return this.ui.panelOpen;
  }

  get activePanelDescriptor(): Descriptor | null {
    return this.ui.activePanelDescriptor;
  }

  set activePanelDescriptor(descriptor: Descriptor | null) {
    this.ui.activePanelDescriptor = descriptor;
  }

  closePanel(): void {
    this.ui.closePanel();
  }

  /** At once, not with the next check of the screen: what follows needs the work that was done in the panel. */
  endPanel(): void {
    this.panel?.endBy("leave");
    this.closePanel();
  }

  /** Whether the present layout has a container for the panel. */
  canShow(descriptor: Descriptor): boolean {
    return this.getContainer(descriptor) !== null;
  }

  ngOnDestroy(): void {
    this.ui.isPanelOnScreen = false;
    this.closePanel();
  }

  protected get title(): string {
    return this.activePanelDescriptor?.panelTitle ?? "";
  }

  /**
   * Keys and screen readers must not reach undo or delete behind the bar of a phone's panel. Nor must the second
   * half of a double tap on the bar press the order button, which lies under it on a phone's side.
   */
  protected get isNavigationCovered(): boolean {
    const descriptor = this.activePanelDescriptor;
    return descriptor !== null && !this.isDesktop() && !descriptor.noUserConfirmation;
  }

  protected get hasSidePanel(): boolean {
    return this.isSmallLandscape() && this.panelOpen;
  }

  protected get mainContentLeft(): number {
    if (this.hasSidePanel && this.mobileLandscapePanelMovesMainContent) {
      return this.mobileLandscapePanelWidth;
    }
    return this.isSmallLandscape() && !this.mainContentAsFullscreen ? 60 : 0;
  }

  protected isOpen(container: Container): boolean {
    const descriptor = this.activePanelDescriptor;
    if (!descriptor || !this.panelOpen) return false;
    const isFree = (this.openContainer() ?? container) === container;
    return isFree && this.getContainer(descriptor) === container;
  }

  /** The panel's content is projected once, and moves to the `place` of the container that opens. */
  protected handleOpen(container: Container, panel: Panel, place: HTMLElement): void {
    this.openContainer.set(container);
    this.panel = panel;
    this.ui.isPanelOnScreen = true;
    place.append(this.panelSlot.nativeElement);
    const opened = container === "desktop" ? this.onDesktopPanelOpen$ : this.onMobilePanelOpen$;
    opened.next(this.activePanelDescriptor!);
  }

  protected handleClose(container: Container, confirmed: boolean): void {
    if (this.openContainer() !== container) return;
    this.openContainer.set(null);
    this.panel = null;
    this.closePanel();
    if (container === "desktop") this.onDesktopPanelClose$.next();
    else this.onMobilePanelClose$.next(confirmed);
  }

  protected handleAfterClose(closed: Subject<Descriptor | null>): void {
    closed.next(this.activePanelDescriptor);
    if (this.panelOpen) return;
    this.ui.isPanelOnScreen = false;
    this.activePanelDescriptor = null;
  }

  /** A container that goes with the sidebar or the frame doesn't close by itself. */
  protected handleDestroy(container: Container): void {
    if (this.openContainer() !== container) return;
    this.ui.isPanelOnScreen = false;
    this.handleClose(container, this.keepsWork("leave"));
  }

  protected readonly keepsWork = (by: PanelEnd) => keepsWork(this.activePanelDescriptor, by);

  private getContainer(descriptor: Descriptor): Container | null {
    if (this.isDesktop()) {
      return descriptor.preventInDesktop || this.mainContentAsFullscreen ? null : "desktop";
    }
    if (descriptor.mobileFullScreenOverlay) return "overlay";
    if (descriptor.mobileTitledFullScreenOverlay) return "titled";
    if (this.isPortrait()) return descriptor.preventInPortrait ? null : "bottom";
    return descriptor.preventInSmallLandscape ? null : "side";
  }
}
