import type { BatteryInfo, CurationEvent, GeoTags, Progress } from "@/picture/curationBridge";
import { type CancelToken, sleep } from "@/zirca/async";
import {
  AbstractCurationSdk,
  type CurationAnalysisConfiguration,
  type CurationAnalysisResult,
} from "../AbstractCurationSdk";
import { addProgress, CurationDataMocker } from "./CurationDataMocker";

const EVENTS = [120, 8, 45, 300, 1, 64, 27, 90].map((assetCount, index) => ({
  assetCount,
  startDate: Date.UTC(2024, 11 - index, 20),
  endDate: Date.UTC(2024, 11 - index, 20 + 3 * index),
  classificationTags: index % 2 === 0 ? ["travel"] : [],
}));

/** For working on the screens without a device. */
export class MockedCurationSdk extends AbstractCurationSdk {
  private readonly mocker = new CurationDataMocker();
  private readonly library = this.mocker.generateEvents(EVENTS);

  getCurationEvents(progress: Progress): Promise<readonly CurationEvent[]> {
    return addProgress(500, 7)(
      progress,
      this.library.map(({ event }) => event),
    );
  }

  getCurationAnalysisResults(
    eventIds: readonly number[],
    _settings: unknown,
    config: CurationAnalysisConfiguration,
    progress: Progress,
    cancelToken?: CancelToken | null,
  ): Promise<CurationAnalysisResult> {
    const collections = eventIds.map((id) => this.library[id].event);
    const photobook = this.mocker.generatePhotobookFromEvent(collections, config);
    return addProgress(500, 13)(progress, { collections, photobook }, cancelToken);
  }

  async getBatteryInfo(): Promise<BatteryInfo> {
    return { batteryLevel: 0.3, batteryState: "Unplugged" };
  }

  async getGeoTagsForEvent(eventId: number): Promise<GeoTags> {
    await sleep(2500);
    if (!this.library[eventId]) throw new Error(`There is no event ${eventId}`);
    return this.library[eventId].geoTags;
  }

  async cancelGeoTagsForEvent(): Promise<void> {}
}
