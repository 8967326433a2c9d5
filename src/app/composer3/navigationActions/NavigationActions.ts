import {
  type AfterViewInit,
  ChangeDetectorRef,
  Component,
  Input,
  inject,
  type OnChanges,
  type OnDestroy,
  output,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { debounceTime, delay, fromEvent, merge, Subject } from "rxjs";
import type { ComposerComponent } from "@/composer/screen/ComposerComponent";
import { ComposerModule } from "@/composer/screen/ComposerModule";
import { ToolbarButtonComponent } from "@/vrx-ui/button/ToolbarButtonComponent";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { ConnectedOverlayTrigger } from "@/vrx-ui/overlay/ConnectedOverlayTrigger";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { ConnectedSheetMenuComponent } from "@/vrx-ui/sheet/ConnectedSheetMenuComponent";
import { SheetMenuItemComponent } from "@/vrx-ui/sheet/SheetMenuItemComponent";
import { Element } from "@/zirca-ui/Element";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { EditorUIService } from "../ui/EditorUIService";
import { navigationActionsTemplate } from "./navigationActionsTemplate";
import { OverflowingSections, type SectionKey } from "./OverflowingSections";

/** The sidebar's width has stopped changing after this many milliseconds. */
const SIDEBAR_TRANSITION = 300;

/** The editing actions in the top bar. Those for which the bar has no room move into a menu. */
@Component({
  selector: "navigation-actions",
  imports: [
    AssetUrlPipe,
    ComposerModule,
    ConnectedOverlayTrigger,
    ConnectedSheetMenuComponent,
    MessagePipe,
    SheetMenuItemComponent,
    TapDirective,
    ToolbarButtonComponent,
  ],
  template: navigationActionsTemplate,
  styles: `
    :host { flex: none; display: flex; height: 100%; }
    .section { position: relative; display: flex; align-items: center; padding: 0 var(--s1); }
    .section:empty { padding: 0; }
    .section + .section:not(:empty)::before {
      content: "";
      position: absolute;
      inset: 25% auto 25% 0;
      border-left: 1px solid var(--line);
    }
    .section > button { height: 44px; }
    .group:not(:last-child) { margin-bottom: var(--s1); padding-bottom: var(--s1); border-bottom: 1px solid var(--line); }
  `,
})
export class NavigationActions implements OnChanges, AfterViewInit, OnDestroy {
  private readonly host = injectHostElement();
  private readonly changes = inject(ChangeDetectorRef);
  private readonly resized = new Subject<void>();
  private watched: Element[] = [];

  @Input() composer: ComposerComponent | null | undefined = null;
  @Input() showUndoRedo = true;
  @Input() showCutAndPaste = true;
  @Input() showDelete = true;
  @Input() showLayer = true;
  @Input() showMirror = true;
  @Input() showReorder = false;
  @Input() disableDelete = false;
  readonly onHiddenElementsChange = output<readonly SectionKey[]>();
  readonly onShowEditMode = output();
  readonly onSave = output();
  readonly onSaveAs = output();
  readonly onLoad = output();

  protected readonly projectStorageDisabled = inject(VistrelXApp).isProjectStorageDisabled();
  private readonly sections = new OverflowingSections({
    getWidth: () => Element.from(this.host).getWidth(),
    measure: (key) => this.host.querySelector<HTMLElement>(`[data-section=${key}]`)?.offsetWidth,
    update: (hidden) => {
      this.onHiddenElementsChange.emit(hidden);
      this.changes.detectChanges();
    },
  });

  constructor() {
    const ui = inject(EditorUIService);
    merge(
      this.resized,
      ui.sidebarWidth$,
      ui.isSidebarCollapsed$.pipe(delay(SIDEBAR_TRANSITION)),
      fromEvent(window, "resize"),
    )
      .pipe(debounceTime(0), takeUntilDestroyed())
      .subscribe(() => this.updateElementVisibility());
  }

  /** The sections that may move into the menu, the first one first. */
  @Input()
  set orderOfHide(keys: readonly SectionKey[]) {
    this.sections.setOrderOfHide(keys);
  }

  /** Until its size is checked the next time, a bar with more actions would cover the menu's button. */
  async ngOnChanges(): Promise<void> {
    // They are drawn by then, but not shown yet.
    await Promise.resolve();
    this.updateElementVisibility();
  }

  ngAfterViewInit(): void {
    this.watched = [this.host, this.host.parentElement]
      .filter((element) => element !== null)
      .map((element) => Element.from(element));
    for (const element of this.watched) element.onResize.connect(this.onResize, this);
    this.onResize();
  }

  ngOnDestroy(): void {
    for (const element of this.watched) element.onResize.disconnect(this.onResize, this);
  }

  onResize(): void {
    this.resized.next();
  }

  updateElementVisibility(): void {
    // Outside the desktop layout the toolbar lives on without being shown.
    if (this.host.isConnected) this.sections.fit(this.getAvailableWidth());
  }

  getAvailableWidth(): number {
    const bar = this.host.closest("navigation-header") ?? this.host.parentElement?.parentElement;
    const widthOf = (selector: string) => bar?.querySelector<HTMLElement>(selector)?.offsetWidth;
    const left = widthOf(".main-navigation-left") ?? 250;
    const right = widthOf(".main-navigation-right") ?? 0;
    const title = widthOf("product-and-project-title") ?? 0;
    const isTitleSqueezed = title > 0 && title < 60;
    return document.body.clientWidth - left - right - (isTitleSqueezed ? 300 : title);
  }

  get canCutAndPaste(): boolean {
    return !this.composer?.getEditor().getComposition()?.isLocked();
  }

  isMoreMenuEmpty(): boolean {
    return !this.composer || !this.sections.hiddenElements.some((key) => this.isOffered(key));
  }

  protected get hasSelection(): boolean {
    return Boolean(this.composer?.getEditor().getSelectedElements().length);
  }

  protected isInBar(key: SectionKey): boolean {
    return this.isOffered(key) && !this.sections.hiddenElements.includes(key);
  }

  protected isInMenu(key: SectionKey): boolean {
    return this.isOffered(key) && this.sections.hiddenElements.includes(key);
  }

  private isOffered(key: SectionKey): boolean {
    switch (key) {
      case "undoRedo":
        return this.showUndoRedo;
      case "cutAndPaste":
        return this.showCutAndPaste && this.canCutAndPaste;
      case "delete":
        return this.showDelete;
      case "layer":
        return this.showLayer;
      case "mirror":
        return this.showMirror;
      case "reorderButtons":
        return this.showReorder;
    }
  }
}
