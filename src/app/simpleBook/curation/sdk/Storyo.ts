import type {
  BatteryInfo,
  CurationEvent,
  GeoTags,
  PhotobookSuggestion,
  Progress,
} from "@/picture/curationBridge";
import type { CancelToken } from "@/zirca/async";
import type { CurationSettings } from "../service/curationSettings";
import {
  AbstractCurationSdk,
  type CurationAnalysisConfiguration,
  type CurationAnalysisResult,
} from "./AbstractCurationSdk";
import { getCurationBridge } from "./bridge";

/** The curation of the iOS container. */
export class Storyo extends AbstractCurationSdk {
  /** Settles, and never fails, when the last analysis that was asked for is over. */
  private lastAnalysis: Promise<unknown> = Promise.resolve();

  constructor(private readonly bridge = getCurationBridge().storyoCuration) {
    super();
  }

  getCurationEvents(progress: Progress): Promise<readonly CurationEvent[]> {
    return new Promise((...callbacks) => this.bridge.getCollections(progress, ...callbacks));
  }

  /** One at a time. Only the token of the running one may cancel in the container, which can't tell them apart. */
  getCurationAnalysisResults(
    eventIds: readonly number[],
    settings: CurationSettings,
    { minPictures, maxPictures }: CurationAnalysisConfiguration,
    progress: Progress,
    cancelToken?: CancelToken | null,
  ): Promise<CurationAnalysisResult> {
    const { bridge } = this;
    const analyze = () =>
      new Promise<CurationAnalysisResult>((resolve, reject) => {
        cancelToken?.throwIfRequested();
        let isRunning = true;
        cancelToken?.promise.then((reason) => {
          if (!isRunning) return;
          reject(reason);
          bridge.cancelRequest();
          console.log("Cancelled stoyo curation analysis");
        });
        Promise.all([
          new Promise<readonly CurationEvent[]>((...callbacks) =>
            bridge.getCollectionsById(eventIds, ...callbacks),
          ),
          new Promise<PhotobookSuggestion>((...callbacks) =>
            bridge.getPhotoBookForCollections(
              eventIds,
              settings,
              minPictures,
              maxPictures,
              progress,
              ...callbacks,
            ),
          ),
        ])
          .finally(() => {
            isRunning = false;
          })
          .then(([collections, photobook]) => resolve({ collections, photobook }), reject);
      });
    const analysis = this.lastAnalysis.then(analyze);
    // Its failure goes to the caller.
    this.lastAnalysis = Promise.allSettled([analysis]);
    return analysis;
  }

  getBatteryInfo(): Promise<BatteryInfo> {
    return new Promise((...callbacks) => this.bridge.getBatteryInfo(...callbacks));
  }

  getGeoTagsForEvent(eventId: number): Promise<GeoTags> {
    return new Promise((...callbacks) => this.bridge.getGeoTagsForEvent(eventId, ...callbacks));
  }

  async cancelGeoTagsForEvent(eventId: number): Promise<void> {
    await new Promise((...callbacks) => this.bridge.cancelGeoTagsForEvent(eventId, ...callbacks));
  }
}
