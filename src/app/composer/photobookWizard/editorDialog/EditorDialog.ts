import type { Router } from "@angular/router";
import { preventTouchClick } from "@/vrx-ui/pointer/touchClick";
import type { CartItemService } from "../../../cart/CartItemService";
import type { ProjectService } from "../../../project/ProjectService";
import { component, inject, input } from "../../../utils/bridge/marks";
import type { ComposerService } from "../../ComposerService";
import { openInEditor } from "../../openInEditor";
import { listenInScope } from "../listenInScope";
import type { WizardService } from "../service/WizardService";
import "./editorDialog.css";

type Preview = nuvel.ui.ListItem<qem.composition.View>;

/** The popup over a tapped page of the preview, which leads into the editor at that page. */
@component({ templateUrl: "EditorDialog.ng.html" })
@inject(
  "$scope",
  "$element",
  "WizardService",
  "ProjectService",
  "CartItemService",
  "ComposerService",
  "Router",
)
export class EditorDialog {
  @input() bookViewList?: qem.composition.ViewList;
  opened = false;
  private currentIndex = 0;
  private currentItemComponent: Preview | null = null;
  private isLeaving = false;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    private readonly wizards: WizardService,
    private readonly projects: ProjectService,
    private readonly cartItems: CartItemService,
    private readonly composer: ComposerService,
    private readonly router: Router,
  ) {}

  $onInit(): void {
    const { bookViewList: list, scope } = this;
    if (!list) return;
    preventTouchClick(list.element);
    listenInScope(scope, list.onItemTap(), (tap) =>
      this.open(tap.getItem(), tap.getItemComponent()),
    );
    listenInScope(scope, list.onResize(), () => this.follow());
    // Queued, as the list's own reaction to a new size is.
    scope.$watch(
      () => list.getImageSize(),
      () => nuvel.queue(this.follow, this),
    );
    listenInScope(scope, list.onSetComposition(), () => this.close());
  }

  open(view: qem.composition.View, itemComponent: Preview): void {
    this.close();
    this.currentIndex = this.bookViewList!.getValueIndex(view);
    this.currentItemComponent = itemComponent;
    this.opened = true;
    this.popup.classList.add("visible");
    this.bookViewList!.addClass("disable-webkit-overflow-scrolling");
    this.reposition();
    this.popup.querySelector("button")!.focus({ preventScroll: true });
  }

  close(): void {
    if (!this.opened) return;
    this.opened = false;
    if (this.popup.contains(document.activeElement)) {
      this.currentItemComponent?.element.focus({ preventScroll: true });
    }
    this.popup.classList.remove("visible");
    this.bookViewList?.removeClass("disable-webkit-overflow-scrolling");
    this.currentItemComponent?.removeClass("lifted");
  }

  /** A tap on another page moves the popup there; any other closes it. */
  handleOverlayTap({ clientX, clientY }: MouseEvent): void {
    const list = this.bookViewList!;
    const { left, top } = list.element.getBoundingClientRect();
    const index = list.getIndexAt(clientX - left, clientY - top + list.getScrollY());
    const preview = index < 0 || index === this.currentIndex ? null : list.getComponent(index);
    if (preview) this.open(list.getValue(index)!, preview);
    else this.close();
  }

  reposition(): void {
    const { bookViewList: list, popup } = this;
    if (!list) return;
    const item = list.getIndexBounds(this.currentIndex);
    const [x, y, width, height] = [item.getX(), item.getY(), item.getWidth(), item.getHeight()];
    list.scrollRectIntoView(new nuvel.Rectangle(x, y, width, height + popup.offsetHeight));
    // On a tablet the button is wider than a page, and must not be cut off at the list's edge.
    const left = x + (width - popup.offsetWidth) / 2;
    popup.style.left = `${nuvel.math.clamp(left, 0, list.getWidth() - popup.offsetWidth)}px`;
    popup.style.top = `${y - list.getScrollY() + (height - popup.offsetHeight) / 2}px`;
    // In a new layout another of the list's widgets may show the page.
    this.currentItemComponent?.removeClass("lifted");
    this.currentItemComponent = list.redraw().getComponent(this.currentIndex);
    this.currentItemComponent?.addClass("lifted");
  }

  async openComposer(): Promise<void> {
    if (this.isLeaving) return;
    this.isLeaving = true;
    try {
      await this.handOver(this.wizards.wizard, this.currentIndex);
    } catch (reason) {
      // A save that the user has turned down rejects too, but with no error.
      if (reason instanceof Error) throw reason;
    } finally {
      this.isLeaving = false;
    }
  }

  private async handOver(wizard: qem.arvix.BookWizard, viewIndex: number): Promise<void> {
    await wizard.whenArranged();
    if (wizard.isDestroyed()) return;
    const item = wizard.getCompositionCartItem();
    const online = this.projects.isCurrentProjectOnline();
    await this.projects.handleProjectSavingFromWizard(item, online, true, wizard.getCoverTitle());
    this.cartItems.setCurrentView(viewIndex);
    this.close();
    const { cartItems, composer, router } = this;
    await openInEditor({ cartItems, composer, router }, item, "photobookWizard");
  }

  private follow(): void {
    if (this.opened && !this.bookViewList?.isDestroyed()) this.reposition();
  }

  private get popup(): HTMLElement {
    return this.element.find(".dialog")[0];
  }
}
