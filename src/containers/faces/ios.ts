/*
 * Builds the iOS container on top of the macOS one, adding the curation of photos into events and
 * replacing the image loader. An event's id is its index among the folders that have photos, so
 * ids hold between calls only as long as the gallery's folders stay the same. A photo book request
 * keeps its abort controller in `analysis`, where `cancelRequest` finds it.
 */
import type { Asset, CurationBridge, CurationEvent, Progress } from "@/picture/curationBridge";
import type { Device } from "../Device";
import type { StoredPhoto } from "../records";
import { createOSXContainer, operation } from "./osx";

function toAsset({ id, name, size, width, height, orientation, ...photo }: StoredPhoto): Asset {
  // Orientations from 5 on lie on their side, so the sides are swapped: 4000 by 3000 with
  // orientation 6 becomes 3000 by 4000.
  const [dimensionX, dimensionY] = orientation >= 5 ? [height, width] : [width, height];
  const { date: exifDate, lastModified, mimeType } = photo;
  return {
    vrimage: { id, name, dimensionX, dimensionY, filesize: size, exifDate, lastModified, mimeType },
  };
}

/** `_osx` on iOS. Each folder of photos is an event, and its path the place. */
export function createIOSContainer(device: Device) {
  const { gallery, controls } = device;
  let analysis: AbortController | null = null;

  // Without photos an event would start at Infinity, the minimum of nothing.
  const getFolders = async () =>
    (await gallery.getFolders()).filter(({ photos }) => photos.length > 0);
  // The ids are given before the filter, so asking for [2] gives the same event as in the full
  // list. Without `ids` all events come.
  const getEvents = async (ids?: readonly number[]): Promise<CurationEvent[]> =>
    (await getFolders())
      .map(({ photos }, id) => {
        const times = photos.map(({ date, lastModified }) => date ?? lastModified);
        const [start, end] = [Math.min(...times), Math.max(...times)];
        return { id, assets: photos.map(toAsset), start, end, classificationTags: [] };
      })
      .filter(({ id }) => ids?.includes(id) ?? true);

  const storyoCuration: CurationBridge["storyoCuration"] = {
    getCollections: operation((progress: Progress) => getEvents().finally(() => progress(1))),
    getCollectionsById: operation((ids: readonly number[]) => getEvents(ids)),
    getPhotoBookForCollections: operation(
      async (
        ids: readonly number[],
        _settings: object,
        _min: number,
        max: number,
        progress: Progress,
      ) => {
        analysis = new AbortController();
        const { signal } = analysis;
        const assets = (await getEvents(ids)).flatMap((event) => event.assets);
        progress(0.5);
        await controls.pass("analysis", signal);
        // Every fourth is left out, as if it were blurred.
        const chosen = assets.filter((_, index) => index % 4 !== 3).slice(0, max);
        // Of 10 assets with a `max` of 6, numbers 3 and 7 fall out first, and 0, 1, 2, 4, 5 and 6
        // are chosen.
        return { coverAsset: assets[0], assets: chosen };
      },
    ),
    getGeoTagsForEvent: operation(async (id: number) => {
      // A path "Norway/Oslo/Harbour" gives Norway and Oslo as the higher level and Harbour as the
      // tag.
      const places = (await getFolders())[id].id.split("/");
      return { geoTagsHigherLevel: places.slice(0, -1), geoTags: places.slice(-1) };
    }),
    cancelGeoTagsForEvent: operation((_id: number): unknown => null),
    getBatteryInfo: operation(() => ({ batteryLevel: 0.8, batteryState: "Unplugged" as const })),
    cancelRequest: () => {
      device.calls.push(["cancelRequest"]);
      analysis?.abort();
    },
  };

  const container = createOSXContainer(device);
  const loadImage = operation((id: string, size: number, upright?: boolean) =>
    upright ? gallery.getUploadUrl(id, size) : gallery.getImageUrl(id, size),
  );
  return { ...container, storyoCuration, picture: { ...container.picture, loadImage } };
}
