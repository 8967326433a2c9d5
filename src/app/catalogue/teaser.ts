import type { VistrelXApp } from "../vrx/VistrelXApp";

/** The retailer's large picture on the start page, and where it leads. */
export interface Teaser {
  readonly pictureUrl: string;
  readonly linkUrl: string;
}

/** Pixels, enough for a wide screen. */
export const teaserSize = [2560, 800] as const;

let fetched: Promise<Teaser | null> | null = null;

/** Asks for the teaser before the start page does, which then takes this answer. */
export function fetchTeaser(app: VistrelXApp): Promise<Teaser | null> {
  // A browser has no offline data, but may have asked the server earlier.
  fetched = load(app, app.runtime !== "browser");
  return fetched;
}

/** With `fromServer` the server is asked at every visit: a teaser changes more often than the offline data. */
export function loadTeaser(app: VistrelXApp, fromServer: boolean): Promise<Teaser | null> {
  const teaser = fetched?.catch(() => load(app, fromServer)) ?? load(app, fromServer);
  fetched = null;
  return teaser;
}

async function load(app: VistrelXApp, fromServer: boolean): Promise<Teaser | null> {
  const { presentationService, fillImageUrl } = qem.presentation;
  const model = await presentationService.loadPresentationModel("teaser_startPage", fromServer);
  const image = model.getMasterPresentationImage();
  if (!image) return null;
  const link = model.getMetaData()["linkUrl"];
  return {
    pictureUrl: app.getOriginalBaseURL() + fillImageUrl(image.getUrl(), ...teaserSize),
    linkUrl: typeof link === "string" ? link : "",
  };
}
