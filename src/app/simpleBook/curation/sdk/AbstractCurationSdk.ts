import type {
  BatteryInfo,
  CurationEvent,
  GeoTags,
  PhotobookSuggestion,
  Progress,
} from "@/picture/curationBridge";
import type { CancelToken } from "@/zirca/async";
import type { PictureRange } from "../../service/SimpleBookService";
import type { CurationSettings } from "../service/curationSettings";

export type CurationAnalysisConfiguration = PictureRange;

export interface CurationAnalysisResult {
  readonly collections: readonly CurationEvent[];
  readonly photobook: PhotobookSuggestion;
}

/** Groups the device's photos into events, and suggests some of them for a book. */
export abstract class AbstractCurationSdk {
  abstract getCurationEvents(progress: Progress): Promise<readonly CurationEvent[]>;
  abstract getCurationAnalysisResults(
    eventIds: readonly number[],
    settings: CurationSettings,
    config: CurationAnalysisConfiguration,
    progress: Progress,
    cancelToken?: CancelToken | null,
  ): Promise<CurationAnalysisResult>;
  abstract getBatteryInfo(): Promise<BatteryInfo>;
  abstract getGeoTagsForEvent(eventId: number): Promise<GeoTags>;
  abstract cancelGeoTagsForEvent(eventId: number): Promise<void>;
}
