/*
 * Shows the content of one tab at a time and slides a line above its label. A bound key, a tap and
 * an arrow key all lead to selectTabByKey, which finds the tab and hands it to setSelectedTab.
 * That stores the key, marks the tabs, reports the key and moves the line. Since the tabs exist
 * only after content init, a key bound earlier is kept and applied then.
 */
import { NgTemplateOutlet } from "@angular/common";
import {
  type AfterContentInit,
  Component,
  ContentChildren,
  type ElementRef,
  EventEmitter,
  Input,
  Output,
  type QueryList,
  signal,
  ViewChild,
} from "@angular/core";
import { merge, startWith, switchMap } from "rxjs";
import { sleep } from "@/zirca/async";
import { Element } from "@/zirca-ui/Element";
import { type BrandingComponent, createBrandingDirective } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { injectHostElement } from "../hostElement";
import { moveFocus } from "../keys";
import { connectOutsideAngular } from "../pointer/presses";
import { TabComponent } from "./TabComponent";

/** A row of tabs above the content of the selected one. */
@Component({
  selector: "ui-tab-group",
  imports: [NgTemplateOutlet],
  template: `
    <div #selectionLine class="selectionLine"></div>
    <div class="tabs" role="tablist" (keydown)="handleKey($event)"><ng-content /></div>
    @if (selectedTab(); as tab) {
      <div class="content" role="tabpanel" [attr.aria-label]="tab.label">
        <ng-container [ngTemplateOutlet]="tab.tabContent" />
      </div>
    }
  `,
  styles: `
    :host { display: flex; flex-direction: column; overflow: hidden; }
    .selectionLine {
      flex: none;
      width: 0;
      height: 2px;
      transition: width 0.3s ease-in-out, margin-left 0.3s ease-in-out;
    }
    .tabs { display: flex; flex: none; }
    .content { display: flex; flex: auto; flex-direction: column; min-height: 0; }
  `,
})
export class TabGroupComponent implements BrandingComponent, AfterContentInit {
  private readonly host = injectHostElement();
  @ViewChild("selectionLine", { static: true }) private selectionLine!: ElementRef<HTMLElement>;
  /**
   * The wanted key while there are no tabs yet, afterwards that of the selected tab.
   */
  private key: string | null = null;
  protected readonly selectedTab = signal<TabComponent | null>(null);

  @ContentChildren(TabComponent) tabs?: QueryList<TabComponent>;
  /** Emits at every selection, also for one that the key's binding or a change of the tabs has made. */
  @Output() readonly selectedTabKeyChange = new EventEmitter<string>();

  constructor() {
    createBrandingDirective(this);
    // Tabs change their widths with the group, so the line is measured again. It is styled
    // directly on the element and needs no change detection.
    connectOutsideAngular(Element.from(this.host).onResize, () => this.updateSelectionDiv());
  }

  get selectedTabKey(): string | null {
    return this.key;
  }

  /** A key that no tab has selects the first. */
  @Input()
  set selectedTabKey(key: string | null) {
    // Kept even if no tab can be found yet; ngAfterContentInit reads it again.
    this.key = key;
    this.selectTabByKey(key);
  }

  ngAfterContentInit(): void {
    const tabs = this.tabs!;
    // startWith handles the tabs that are there from the beginning, as changes reports only later
    // ones. With each new list the key is applied again, and switchMap drops the subscriptions to
    // the former tabs before listening to the present ones.
    tabs.changes
      .pipe(
        startWith(null),
        switchMap(() => {
          if (this.key) this.selectTabByKey(this.key);
          return merge(...tabs.map((tab) => tab.onSelect));
        }),
      )
      .subscribe((key) => this.selectTabByKey(key));
  }

  selectTabByKey(key: string | null): void {
    // With no tabs at all the content goes away but the key stays, so it can still be found when
    // tabs arrive.
    const tab = this.tabs?.find((tab) => tab.key === key) ?? this.tabs?.get(0);
    if (tab) this.setSelectedTab(tab);
    else this.selectedTab.set(null);
  }

  reset(): void {
    this.selectTabByKey(null);
  }

  /**
   * The stored key becomes that of the tab found, so an unknown key is replaced by the first
   * tab's. The report waits for a microtask and checks selected again: if another tab is selected
   * in the meantime, only the later one is reported.
   */
  setSelectedTab(tab: TabComponent): void {
    this.key = tab.key;
    this.selectedTab.set(tab);
    for (const other of this.tabs ?? []) other.selected = other === tab;
    // The screen may be under its check, in which its handler must not change it.
    queueMicrotask(() => tab.selected && this.selectedTabKeyChange.emit(tab.key));
    this.updateSelectionDiv();
  }

  async updateSelectionDiv(): Promise<void> {
    // Lets pending rendering happen before measuring. The selected tab is read after the wait, so
    // overlapping calls all end at the latest selection.
    await sleep();
    const tab = this.selectedTab()?.element.getBoundingClientRect();
    if (!tab) return;
    const { style } = this.selectionLine.nativeElement;
    const first = this.tabs?.get(0)?.element.getBoundingClientRect() ?? tab;
    // Measured from the first tab, not from the window: a tab at 208 in a row that begins at 8
    // gives a margin of 200px.
    style.marginLeft = `${tab.left - first.left}px`;
    style.width = `${tab.width}px`;
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    return { "& > .selectionLine": { backgroundColor: theme.uiPrimaryColor } };
  }

  protected handleKey(event: KeyboardEvent): void {
    // Clicking the newly focused label takes the same path as a tap, through handleTap and
    // onSelect. Without a target the selection stays.
    moveFocus(event, "[role=tab]:not([aria-disabled])")?.click();
  }
}
