import { type Injector, NgZone } from "@angular/core";
import type { HistoryService } from "../../services/routing/HistoryService";
import { inject, input, output } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

export type AnyResourceList =
  | qem.composer.LayoutList
  | qem.composer.ClipartList
  | qem.composer.DecoEffectList
  | qem.composer.BackgroundList;

const HIDE_HELP = "qem.composer.hideResourceListExplanation";
/** Milliseconds in which the selector gets its first packages, which is no choice of the user. */
const HELP_DELAY = 1000;

/** A tab of the older editor's side panel: a package selector above a list of resources, and a button that applies one. */
@inject("$element", "$scope", "$$angularInjector", "vrxApp", "HistoryService")
export abstract class AbstractResourcePanel<List extends AnyResourceList> {
  @input() editor?: qem.composer.Editor | null;
  @output() onDragDetect?: () => void;
  /** The apply button has put something into the design. */
  @output() onApply?: () => void;
  abstract type: string;
  /** The list's action for the apply button. */
  abstract action: string;

  readonly isPhone: boolean;
  /** 0 until the list has been shown and has a width. */
  picturesPerRow = 0;
  protected list?: List;
  private readonly widgets: nuvel.Object[] = [];
  private helpTimer?: number;

  constructor(
    private readonly element: JQuery,
    protected readonly scope: angular.IScope,
    private readonly injector: Injector,
    protected readonly vrxApp: VistrelXApp,
    private readonly history: Pick<HistoryService, "back">,
  ) {
    this.isPhone = vrxApp.device === "phone";
  }

  protected abstract createResourceList(element: HTMLElement): List;

  get listTypeKey(): string {
    return this.type.toLowerCase();
  }

  get showListHelpOverlay(): boolean {
    return !nuvel.config.getBoolean(HIDE_HELP, false);
  }

  $postLink(): void {
    // Scrolling the list and dragging from it need no check of the bindings.
    this.injector.get(NgZone).runOutsideAngular(() => this.createWidgets());
  }

  $onChanges(): void {
    this.list?.setEditor(this.editor ?? null);
  }

  $onDestroy(): void {
    clearTimeout(this.helpTimer);
    for (const widget of this.widgets.reverse()) if (!widget.isDestroyed()) widget.destroy();
  }

  setPicturesPerRow(count: number): void {
    const width = this.list?.getWidth() ?? 0;
    if (width <= 0 || count <= 0) return;
    this.picturesPerRow = count;
    this.list?.setImageSize(this.getImageSize(width / count));
  }

  hideHelpOverlay(): void {
    if (!this.showListHelpOverlay) return;
    nuvel.config.setValue(HIDE_HELP, true, true);
    this.scope.$applyAsync();
  }

  back(): void {
    this.history.back();
  }

  /** The longer side of an entry of this width. */
  protected getImageSize(width: number): number {
    return width;
  }

  protected setUp(list: List): void {
    const button = this.bindButton(".add-button", list.getAction(this.action));
    button.onTrigger().add(() => this.onApply?.());
  }

  protected bindButton(selector: string, action: nuvel.ui.Action): nuvel.ui.Button {
    const button = new nuvel.ui.Button(this.element.find(selector)[0]).setAction(action);
    this.widgets.push(button);
    return button;
  }

  private createWidgets(): void {
    const selector = new qem.composer.PackageSelector(this.element.find("select")[0]);
    const list = this.createResourceList(this.element.find(".list")[0]);
    this.widgets.push(selector, list);
    this.list = list;
    list.setPackageSelector(selector);
    list.setEditor(this.editor ?? null);
    list.onResize().add(this.fitRows, this);
    list.onDragDetect().add(() => this.onDragDetect?.());
    this.fitRows();
    this.setUp(list);
    if (!this.showListHelpOverlay) return;
    this.helpTimer = window.setTimeout(() => {
      selector.onFocus().add(this.hideHelpOverlay, this);
      selector.element.addEventListener("change", () => this.hideHelpOverlay());
    }, HELP_DELAY);
  }

  protected fitRows(): void {
    const list = this.list!;
    this.setPicturesPerRow(this.picturesPerRow || Math.ceil(list.getWidth() / list.getImageSize()));
    this.scope.$applyAsync();
  }
}
