import {
  afterNextRender,
  Directive,
  ElementRef,
  EventEmitter,
  Injector,
  Input,
  inject,
  type OnChanges,
  type OnDestroy,
  Output,
  type SimpleChanges,
  signal,
} from "@angular/core";
import { lendFocus } from "@/vrx-ui/sheet/lendFocus";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { isTyping } from "../../services/keyboard/isTyping";
import { focusFirstHeading } from "../../utils/focusFirstHeading";
import { PanelService, type StackedPanel } from "../core/PanelService";

/** What ends a panel: its own buttons, or whatever ends a layer. */
export type PanelEnd = "accept" | "cancel" | nuvel.ui.LayerEnd;

/** The life of an editor's panel: it opens, closes as confirmed or not, and reports each step. */
@Directive({ host: { "[attr.title]": "null", "(keydown.escape)": "leaveField($event)" } })
export abstract class Panel implements StackedPanel, OnChanges, OnDestroy {
  private readonly stack = inject(PanelService);
  private readonly branding = inject(BrandingService);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly opened = signal(false);
  private returnFocus?: () => boolean;

  /** A panel that has closed itself opens again only after this was false. */
  @Input() panelOpen: boolean | null | undefined = false;
  @Input() title = "";
  /** Escape closes it. */
  @Input() closablePanel = false;
  /** It stands beside the work, so that Back is for the screen. */
  @Input() isBesideWork = false;
  /** Whether what was done in it counts, and `onClose` says that it was confirmed. */
  @Input() keepsWork = (by: PanelEnd): boolean => by === "accept";
  @Output() readonly onOpen = new EventEmitter<void>();
  @Output() readonly afterOpen = new EventEmitter<void>();
  /** True when the user has confirmed. */
  @Output() readonly onClose = new EventEmitter<boolean>();
  @Output() readonly afterClose = new EventEmitter<void>();
  @Output() readonly onDestroy = new EventEmitter<void>();

  readonly sparesFields = true;
  /** Also while it slides out. */
  protected readonly isOnScreen = signal(false);
  protected readonly fontSizeMedium = growingFontSize(this.branding, "medium");
  protected readonly closeIconColor = this.branding.getBrandingValue<string>(
    ["colors", "secondary-color"],
    "#3f4245",
  );

  get isOpen(): boolean {
    return this.opened();
  }

  /** Here, not in a setter: `closablePanel` may be bound after `panelOpen`. */
  ngOnChanges({ panelOpen }: SimpleChanges): void {
    if (!panelOpen || this.panelOpen == null || this.panelOpen === this.isOpen) return;
    if (this.panelOpen) this.openPanel();
    else this.end("leave");
  }

  ngOnDestroy(): void {
    this.opened.set(false);
    this.stack.removePanel(this);
    this.afterClose.emit();
    this.onDestroy.emit();
  }

  end(by: PanelEnd): nuvel.ui.LayerAnswer {
    if (by === "back" && this.isBesideWork) return "passes";
    this.closePanel(this.keepsWork(by));
    return "ended";
  }

  close(confirm = false): void {
    this.end(confirm ? "accept" : "cancel");
  }

  openPanel(): void {
    this.opened.set(true);
    this.isOnScreen.set(true);
    this.onOpen.emit();
    if (this.closablePanel) this.stack.pushPanel(this);
    afterNextRender(() => this.takeFocus(), { injector: this.injector });
  }

  closePanel(confirm: boolean): void {
    this.opened.set(false);
    this.onClose.emit(confirm);
    this.stack.removePanel(this);
    // Only then is what lay behind the panel there for keys again.
    afterNextRender(() => this.leaveFocus(), { injector: this.injector });
  }

  private get box(): HTMLElement | null {
    return this.element.querySelector<HTMLElement>("[role=group]");
  }

  private takeFocus(): void {
    if (this.box) this.returnFocus = lendFocus(this.box);
  }

  /** On phones, the panel has taken the place of more than the button that has opened it. */
  private leaveFocus(): void {
    if (this.returnFocus?.() === false) focusFirstHeading();
  }

  /** A field keeps the key from the panel. The next press is the panel's. */
  protected leaveField(event: Event): void {
    if (!event.defaultPrevented && isTyping(event)) this.box?.focus({ preventScroll: true });
  }

  protected onPanelAnimationDone(hasEntered: boolean): void {
    this.isOnScreen.set(hasEntered);
    (hasEntered ? this.afterOpen : this.afterClose).emit();
  }
}
