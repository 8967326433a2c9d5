import type {
  Asset,
  CurationEvent,
  GeoTags,
  PhotobookSuggestion,
  Progress,
} from "@/picture/curationBridge";
import { type CancelToken, sleep } from "@/zirca/async";
import type { CurationAnalysisConfiguration } from "../AbstractCurationSdk";

export interface EventSettings {
  readonly assetCount: number;
  readonly startDate: number;
  readonly endDate: number;
  readonly classificationTags: readonly string[];
}

const RATIOS = [1, 4 / 3, 0.75, 1.5, 2 / 3, 4];
/** Region and place; either may be missing. */
const PLACES = [
  ...["Bretagne/Quimper", "Alsace/Colmar", "Italie/Rome", "/Lyon", "Corse/", "/", "Jura/Arbois"],
  ...["Suisse/Berne", "Savoie/Annecy", "Portugal/Porto", "/Lille", "Écosse/", "Var/Hyères", "/"],
];

/** Makes up a photo library. */
export class CurationDataMocker {
  private nextId = 0;

  generateEvents(settings: readonly EventSettings[]): { event: CurationEvent; geoTags: GeoTags }[] {
    return settings.map(({ assetCount, startDate, endDate, classificationTags }, id) => {
      const assets = Array.from({ length: Math.max(1, assetCount) }, () => this.generateAsset());
      const [geoTagsHigherLevel, geoTags] = PLACES[id % PLACES.length]
        .split("/")
        .map((name) => (name ? [name] : []));
      return {
        event: { id, assets, start: startDate, end: endDate, classificationTags },
        geoTags: { geoTagsHigherLevel, geoTags },
      };
    });
  }

  generatePhotobookFromEvent(
    events: readonly CurationEvent[],
    { maxPictures }: CurationAnalysisConfiguration,
  ): PhotobookSuggestion {
    const all = events.flatMap((event) => event.assets);
    const shuffled = all
      .map((asset) => ({ asset, rank: Math.random() }))
      .sort((a, b) => a.rank - b.rank);
    return {
      coverAsset: all[0],
      assets: shuffled.slice(0, maxPictures - 3).map(({ asset }) => asset),
    };
  }

  private generateAsset(): Asset {
    const id = this.nextId++;
    const ratio = RATIOS[(31 * id) % RATIOS.length];
    const longerSide = Math.round(4000 + 1000 * Math.random());
    return {
      vrimage: {
        id: String(id),
        name: `Foo ${id}`,
        dimensionX: Math.round(longerSide * Math.min(ratio, 1)),
        dimensionY: Math.round(longerSide / Math.max(ratio, 1)),
        filesize: 300,
        exifDate: Date.now() - 1e11 * Math.random(),
        lastModified: Date.now(),
        mimeType: "image/jpeg",
      },
    };
  }
}

/** Lets a result take this many milliseconds, and a cancellation `cancelMs`. */
export function addProgress(ms: number, steps: number, cancelMs = 0) {
  return async <Result>(
    progress: Progress,
    result: Result,
    cancelToken: CancelToken | null = null,
  ): Promise<Result> => {
    try {
      for (let step = 0; step <= steps; step++) {
        await sleep(ms / steps, cancelToken);
        progress(step / steps);
      }
      return result;
    } catch (reason) {
      await sleep(cancelMs);
      throw reason;
    }
  };
}
