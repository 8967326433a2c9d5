import { Injectable, inject, NgZone } from "@angular/core";
import { Store } from "@ngrx/store";
import { BehaviorSubject } from "rxjs";
import { ProductType } from "@/composer/composition/ProductType";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import type { Asset, Progress } from "@/picture/curationBridge";
import type { CancelToken } from "@/zirca/async";
import { Composer3Service } from "../../../composer3/core/Composer3Service";
import { openExternalLink } from "../../../vrx/externalLink";
import { VistrelXApp } from "../../../vrx/VistrelXApp";
import { PhotosManagerService } from "../../photosManager/PhotosManagerService";
import { SimpleBookService } from "../../service/SimpleBookService";
import { AbstractContainer } from "../sdk/AbstractContainer";
import {
  AbstractCurationSdk,
  type CurationAnalysisConfiguration,
} from "../sdk/AbstractCurationSdk";
import { AssetPicture } from "../sdk/AssetPicture";
import { BypassSecurityPipe } from "../sdk/BypassSecurityPipe";
import { LoadAssetImagePipe } from "../sdk/LoadAssetImagePipe";
import { UrlStylePipe } from "../sdk/UrlStylePipe";
import type { CurationPicture } from "./CurationPictureStore";
import { CurationSettingsStore } from "./CurationSettingsStore";
import { addCover, addGeoTags, curationEventToEvent, type Event, setEvents } from "./eventStore";

export interface LoadingStatus {
  readonly isLoading: boolean;
  readonly message?: string;
  /** From 0 to 1. */
  readonly progress?: number;
}

const loadingText = (name: string) =>
  nuvel.message(`app.curation.pictureSelection.loadingText.${name}`);

/** From the events of the photo library, by way of the device's suggestion, to a filled book. */
@Injectable()
export class CurationService {
  private readonly composer3 = inject(Composer3Service);
  private readonly books = inject(SimpleBookService);
  private readonly photosManager = inject(PhotosManagerService);
  private readonly container = inject(AbstractContainer);
  private readonly sdk = inject(AbstractCurationSdk);
  private readonly settingsStore = inject(CurationSettingsStore);
  private readonly store = inject(Store);
  private readonly assetImages = inject(LoadAssetImagePipe);
  private readonly urlStyle = inject(UrlStylePipe);
  private readonly bypassSecurity = inject(BypassSecurityPipe);
  private readonly vrxApp = inject(VistrelXApp);
  private readonly zone = inject(NgZone);

  private readonly status = new BehaviorSubject<LoadingStatus>({ isLoading: false });
  readonly loadingStatusChanged$ = this.status.asObservable();

  constructor() {
    this.loadEvents();
  }

  /** After a failure, which is logged, the events stay as they were. */
  async loadEvents(): Promise<void> {
    const events = await this.loadCurationEvents().catch(() => null);
    if (events) this.store.dispatch(setEvents({ events }));
  }

  loadCurationEvents(): Promise<Event[]> {
    return this.showProgress("clustering", "Cancelled Loading of Events: ", async (progress) =>
      (await this.sdk.getCurationEvents(progress)).map(curationEventToEvent),
    );
  }

  async loadAnalyzedPictures(
    eventIds: readonly number[],
    config: CurationAnalysisConfiguration,
    cancelToken?: CancelToken | null,
  ): Promise<CurationPicture[]> {
    const { settings } = this.settingsStore;
    const { collections, photobook } = await this.showProgress(
      "creatingSuggestions",
      "Cancelled Event Analysis: ",
      (progress) =>
        this.sdk.getCurationAnalysisResults(eventIds, settings, config, progress, cancelToken),
    );
    const suggested = new Set(photobook.assets.map((asset) => asset.vrimage.id));
    return collections
      .flatMap((event) => event.assets)
      .map((asset) => ({ isSelectable: true, isSelected: suggested.has(asset.vrimage.id), asset }));
  }

  /** A cancelled analysis may still report while it winds down, which must not bring the overlay back. */
  private async showProgress<Result>(
    text: string,
    failure: string,
    work: (progress: Progress) => Promise<Result>,
  ): Promise<Result> {
    let isRunning = true;
    const report: Progress = (fraction) => {
      if (isRunning) this.broadcastLoadingStatus(true, loadingText(text), fraction);
    };
    report(0);
    try {
      return await work(report);
    } catch (error) {
      console.log(failure, error);
      throw error;
    } finally {
      isRunning = false;
      this.broadcastLoadingStatus(false);
    }
  }

  /** The container's callbacks come outside Angular's zone. */
  broadcastLoadingStatus(isLoading: boolean, message?: string, progress?: number): void {
    this.zone.run(() =>
      this.status.next(isLoading ? { isLoading, message, progress } : { isLoading }),
    );
  }

  getCurationConfigurationForProduct(
    cartItem: CompositionCartItem,
  ): Promise<CurationAnalysisConfiguration> {
    return this.books.getMinMaxPicturesCount(cartItem);
  }

  async updateProductInformation(cartItem: CompositionCartItem): Promise<void> {
    const { minPictures } = await this.getCurationConfigurationForProduct(cartItem);
    const { settings } = this.settingsStore;
    settings.eventFilters.productMinPhotos = minPictures;
    this.settingsStore.settings = settings;
  }

  /** The selected pictures go to the wizard where the book has one, else into the book. */
  async prepareSimpleBook(pictures: readonly CurationPicture[]): Promise<CompositionCartItem> {
    const cartItem = this.requireCartItem();
    this.broadcastLoadingStatus(true, loadingText("creatingSimplebook"));
    try {
      const load = (asset: Asset, size: number) =>
        this.container.loadImagePathFromAsset(asset, size);
      const chosen = pictures
        .filter(({ isSelected }) => isSelected)
        .map(({ asset }) => new AssetPicture(load, asset));
      if (await this.hasWizard()) this.photosManager.addPictures(chosen);
      else await this.books.addPicturesToComposition(chosen, cartItem);
      return cartItem;
    } finally {
      this.broadcastLoadingStatus(false);
    }
  }

  async hasWizard(): Promise<boolean> {
    const project = await this.requireCartItem().getProject();
    return project.getComposition().getProductType() === ProductType.BOOK;
  }

  requireCartItem(): CompositionCartItem {
    const cartItem = this.composer3.getActiveCartItem();
    if (!cartItem) throw new Error("cartItem must not be null");
    return cartItem;
  }

  async loadGeoTags(eventId: number): Promise<void> {
    this.store.dispatch(
      addGeoTags({ eventId, geoTags: await this.sdk.getGeoTagsForEvent(eventId) }),
    );
  }

  cancelLoadGeoTagsRequest(eventId: number): Promise<void> {
    return this.sdk.cancelGeoTagsForEvent(eventId);
  }

  async loadCover(eventId: number, coverAsset: Asset): Promise<void> {
    const url = await this.assetImages.transform(coverAsset, "trim", 100, 35);
    const cover = this.bypassSecurity.transform(this.urlStyle.transform(url), "style");
    this.store.dispatch(addCover({ eventId, cover }));
  }

  openExternalFeedbackMailLink(): void {
    const { OSName, OSVersion, version } = this.vrxApp;
    const text = (name: string) => nuvel.message(`app.curation.feedback.${name}`);
    const body = text("body")
      .replace("$OS_NAME", OSName || "?")
      .replace("$OS_VERSION", OSVersion || "?")
      .replace("$VRX_VERSION", version ?? "?");
    const query = `subject=${encodeURIComponent(text("subject"))}&body=${encodeURIComponent(body)}`;
    openExternalLink(`mailto:${text("address")}?${query}`, this.vrxApp);
  }
}
