import type { SafeStyle } from "@angular/platform-browser";
import {
  createAction,
  createFeatureSelector,
  createReducer,
  on,
  props,
  StoreModule,
} from "@ngrx/store";
import type { Asset, CurationEvent, GeoTags } from "@/picture/curationBridge";

export interface Event {
  readonly id: number;
  readonly assets: readonly Asset[];
  readonly pictureCount: number;
  /** Invalid where the device doesn't know it, as is `end`. */
  readonly start: Date;
  readonly end: Date;
  readonly geoTags?: GeoTags;
  readonly cover?: SafeStyle;
}

export function curationEventToEvent({ id, assets, start, end }: CurationEvent): Event {
  const toDate = (time?: number) => new Date(time ?? Number.NaN);
  return { id, assets, pictureCount: assets.length, start: toDate(start), end: toDate(end) };
}

export const setEvents = createAction(
  "[Curation] Set events",
  props<{ events: readonly Event[] }>(),
);
export const addGeoTags = createAction(
  "[Curation] Add geo tags",
  props<{ eventId: number; geoTags: GeoTags }>(),
);
export const addCover = createAction(
  "[Curation] Add cover",
  props<{ eventId: number; cover: SafeStyle }>(),
);

const FEATURE = "curation";

const reducer = createReducer<readonly Event[]>(
  [],
  on(setEvents, (_, { events }) => events),
  on(addGeoTags, addCover, (events, { type: _type, eventId, ...addition }) =>
    events.map((event) => (event.id === eventId ? { ...event, ...addition } : event)),
  ),
);

export const selectEvents = createFeatureSelector<readonly Event[]>(FEATURE);
export const curationFeatureStore = StoreModule.forFeature(FEATURE, reducer);
