import type { ListRange } from "@angular/cdk/collections";
import { CdkVirtualScrollViewport, ScrollingModule } from "@angular/cdk/scrolling";
import {
  Component,
  computed,
  effect,
  inject,
  type OnDestroy,
  type OnInit,
  signal,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed, toObservable, toSignal } from "@angular/core/rxjs-interop";
import { ActivatedRoute, Router } from "@angular/router";
import { Store } from "@ngrx/store";
import { combineLatest, Subject } from "rxjs";
import { Composer3Module } from "../../../../composer3/Composer3Module";
import { Composer3Service } from "../../../../composer3/core/Composer3Service";
import { HistoryService } from "../../../../services/routing/HistoryService";
import {
  ScreenLockOrientation,
  WorkflowService,
} from "../../../../services/routing/WorkflowService";
import { getProductParameters } from "../../../bookRoutes";
import { CurationPictureStore } from "../../service/CurationPictureStore";
import { CurationService } from "../../service/CurationService";
import { CurationSettingsStore } from "../../service/CurationSettingsStore";
import { filterEvents } from "../../service/curationSettings";
import { type Event, selectEvents } from "../../service/eventStore";
import { SelectionItem } from "../../view/SelectionItem";
import { SelectionList } from "../../view/SelectionList";
import { BatteryWarning } from "../BatteryWarning";
import { Loading } from "../Loading";
import { Onboarding } from "../onboarding/Onboarding";
import { OnboardingService } from "../onboarding/OnboardingService";
import { EventCard } from "./EventCard";

function tool(icon: string, name: string, bindings: string): string {
  return `
    <button type="button" class="bar-button" [title]="'app.curation.eventSelection.${name}' | message" ${bindings}>
      <ui-svg-icon [imageUrl]="${icon} | assetUrl" [size]="24" />
    </button>
  `;
}

/** The user picks the events that the book is to tell of. */
@Component({
  selector: "curation-event-selection",
  imports: [
    BatteryWarning,
    Composer3Module,
    EventCard,
    Loading,
    Onboarding,
    ScrollingModule,
    SelectionItem,
    SelectionList,
  ],
  template: `
    <main-navigation><primary-logo class="main-navigation-left" /></main-navigation>
    <div class="tools">
      <h1>{{ "app.curation.eventSelection.title" | message }}</h1>
      ${tool("(showsAll() ? 'images/curation/no_filter' : 'images/curation/filter')", "filter", `[attr.aria-pressed]="showsAll()" (click)="triggerFilter()"`)}
      ${tool("'images/curation/refresh'", "reload", `(click)="reloadEvents()"`)}
      ${tool("'images/more_vert'", "more", `[uiOverlayTriggerFor]="menu"`)}
    </div>
    <ui-connected-sheet-menu #menu>
      <button uiSheetMenuItem [imageUrl]="'images/curation/info' | assetUrl" (itemSelected)="toggleExtraInfo()">{{ "app.curation.eventSelection.info" | message }}</button>
      <button uiSheetMenuItem [imageUrl]="'images/button/settings' | assetUrl" (itemSelected)="navigateToSettings()">{{ "app.curation.settings.title" | message }}</button>
      <button uiSheetMenuItem [imageUrl]="'images/curation/feedback' | assetUrl" (itemSelected)="giveFeedback()">{{ "app.curation.eventSelection.feedback" | message }}</button>
    </ui-connected-sheet-menu>
    <div class="body">
      <selection-list #list (changed)="keepSelection()">
        <cdk-virtual-scroll-viewport [itemSize]="240">
          <div *cdkVirtualFor="let event of events(); trackBy: getId" class="row">
            <selection-item [value]="event.id"><curation-event-card [event]="event" [debug]="debug()" /></selection-item>
          </div>
        </cdk-virtual-scroll-viewport>
      </selection-list>
      @if (events().length === 0) {
        <div class="notice">
          @if (allEvents().length > 0) {
            <p>{{ "app.curation.eventSelection.allFiltered" | message }}</p>
            <button type="button" class="btn quiet" (click)="triggerFilter()">{{ "app.curation.eventSelection.showAll" | message }}</button>
          } @else {
            <p>{{ "app.curation.eventSelection.empty" | message }}</p>
          }
        </div>
      }
    </div>
    @let selected = list.selectedItems.selected.filter(isListed);
    <div class="bottom">
      ${tool("'images/curation/clearSelection'", "clear", `[disabled]="selected.length === 0" (click)="clearSelection()"`)}
      <button type="button" class="btn" [disabled]="selected.length === 0" (click)="navigateToPictureSelection(selected)">
        {{ "app.curation.eventSelection.continue" | message }}
      </button>
    </div>
    <curation-loading [loadingStatus]="curation.loadingStatusChanged$ | async" />
    <curation-battery-dialog />
    @if (onboarding.showOnboarding$ | async) {
      <curation-onboarding />
    }
  `,
  styleUrl: "../screen.css",
  styles: `
    cdk-virtual-scroll-viewport, selection-item { height: 100%; }
    .row { width: 100vw; max-width: 640px; height: 240px; margin-inline: auto; padding: var(--s3) var(--s4) 0; }
  `,
})
export class EventSelection implements OnInit, OnDestroy {
  protected readonly curation = inject(CurationService);
  protected readonly onboarding = inject(OnboardingService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly history = inject(HistoryService);
  private readonly workflow = inject(WorkflowService);
  private readonly composer3 = inject(Composer3Service);
  private readonly settingsStore = inject(CurationSettingsStore);
  private readonly pictureStore = inject(CurationPictureStore);

  private readonly selectionList = viewChild.required(SelectionList);
  private readonly viewport = viewChild(CdkVirtualScrollViewport);
  private readonly settings = toSignal(this.settingsStore.settings$, { requireSync: true });

  protected readonly allEvents = inject(Store).selectSignal(selectEvents);
  protected readonly events = computed(() =>
    filterEvents(this.allEvents(), this.settings().eventFilters),
  );
  protected readonly showsAll = computed(() => this.settings().eventFilters.showAll);
  /** Other settings may have hidden an event since it was selected. */
  protected readonly isListed = (id: unknown) => this.events().some((event) => event.id === id);
  readonly debug = signal(false);
  readonly virtualScrollRenderedRange$ = new Subject<ListRange>();

  private inView: readonly Event[] = [];

  constructor() {
    effect((onCleanup) => {
      const viewport = this.viewport();
      if (!viewport) return;
      const ranges = viewport.renderedRangeStream.subscribe((range) =>
        this.virtualScrollRenderedRange$.next(range),
      );
      this.virtualScrollRenderedRange$.next(viewport.getRenderedRange());
      onCleanup(() => ranges.unsubscribe());
    });
    combineLatest([toObservable(this.events), this.virtualScrollRenderedRange$])
      .pipe(takeUntilDestroyed())
      .subscribe(([events, { start, end }]) => this.setInView(events.slice(start, end)));
  }

  ngOnInit(): void {
    this.workflow.lockScreen(ScreenLockOrientation.Unlocked);
    const { cartItem, eventIds } = this.route.snapshot.data;
    this.composer3.setActiveCartItem(cartItem);
    this.curation.updateProductInformation(cartItem);
    this.selectionList().selectedItems.select(...eventIds);
    if (eventIds.length === 0) this.pictureStore.choice.clear();
  }

  ngOnDestroy(): void {
    this.setInView([]);
    this.workflow.setupDefaultScreenLock();
  }

  /** An event keeps its assets when tags or cover are added, and has new ones after a reload. */
  private setInView(events: readonly Event[]): void {
    const before = this.inView;
    const lacks = (list: readonly Event[], event: Event) =>
      !list.some(({ assets }) => assets === event.assets);
    this.inView = events;
    for (const event of before) if (lacks(events, event)) this.cancelEventLoading(event);
    for (const event of events) if (lacks(before, event)) this.loadEventDataOnDemand(event);
  }

  loadEventDataOnDemand({ id, geoTags, cover, assets }: Event): void {
    if (!geoTags) this.curation.loadGeoTags(id).catch(reportFailure);
    if (!cover) this.curation.loadCover(id, assets[0]).catch(reportFailure);
  }

  cancelEventLoading({ id, geoTags }: Event): void {
    if (!geoTags) this.curation.cancelLoadGeoTagsRequest(id).catch(reportFailure);
  }

  protected getId(_index: number, event: Event): number {
    return event.id;
  }

  toggleExtraInfo(): void {
    this.debug.update((debug) => !debug);
  }

  reloadEvents(): void {
    this.curation.loadEvents();
  }

  triggerFilter(): void {
    this.clearSelection();
    const { settings } = this.settingsStore;
    settings.eventFilters.showAll = !settings.eventFilters.showAll;
    this.settingsStore.settings = settings;
  }

  clearSelection(): void {
    this.selectionList().clear();
  }

  navigateToPictureSelection(selectedEvents: readonly unknown[]): void {
    this.router.navigate([
      "/simpleBook/curation/pictureSelection",
      this.getParameters(selectedEvents),
    ]);
  }

  /** A customer who comes back finds the events selected. */
  protected keepSelection(): void {
    const parameters = this.getParameters(this.selectionList().selectedItems.selected);
    this.history.rename(String(this.router.createUrlTree(["/simpleBook/curation", parameters])));
  }

  private getParameters(selectedEvents: readonly unknown[]) {
    return {
      ...getProductParameters(this.curation.requireCartItem()),
      curationEventIds: JSON.stringify(selectedEvents),
    };
  }

  navigateToSettings(): void {
    this.router.navigate(["/simpleBook/curation/settings"]);
  }

  giveFeedback(): void {
    this.curation.openExternalFeedbackMailLink();
  }
}

/** The event asks again when it next comes into view. */
function reportFailure(error: unknown): void {
  console.warn("The details of an event could not be loaded:", error);
}
