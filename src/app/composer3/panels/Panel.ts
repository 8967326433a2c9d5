import {
  afterNextRender,
  Directive,
  ElementRef,
  Injector,
  Input,
  inject,
  type OnChanges,
  type SimpleChanges,
} from "@angular/core";
import { lendFocus } from "@/vrx-ui/sheet/lendFocus";
import { isTyping } from "../../services/keyboard/isTyping";
import { AbstractPanel } from "../../shared/panels/AbstractPanel";
import { focusFirstHeading } from "../../utils/focusFirstHeading";
import { PanelService, type StackedPanel } from "../core/PanelService";

/** A panel of the newer editors. While it is open, it has the focus. */
@Directive({ host: { "[attr.title]": "null", "(keydown.escape)": "leaveField($event)" } })
export abstract class Panel extends AbstractPanel implements StackedPanel, OnChanges {
  protected readonly stack = inject(PanelService);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private returnFocus?: () => boolean;

  /** A panel that has closed itself opens again only after this was false. */
  @Input() panelOpen: boolean | null | undefined = false;
  @Input() title = "";

  get isOpen(): boolean {
    return this.isOpened;
  }

  /** Here, not in a setter: `closablePanel` may be bound after `panelOpen`. */
  ngOnChanges({ panelOpen }: SimpleChanges): void {
    if (!panelOpen || this.panelOpen == null || this.panelOpen === this.isOpen) return;
    if (this.panelOpen) this.openPanel();
    else this.endBy("leave");
  }

  override ngOnDestroy(): void {
    this.leave();
    this.afterClose.emit();
    super.ngOnDestroy();
  }

  override openPanel(): void {
    super.openPanel();
    afterNextRender(() => this.takeFocus(), { injector: this.injector });
  }

  override closePanel(confirm: boolean): void {
    super.closePanel(confirm);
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
}
