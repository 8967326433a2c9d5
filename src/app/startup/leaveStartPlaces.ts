import {
  animationFrameScheduler,
  delay,
  filter,
  firstValueFrom,
  fromEvent,
  interval,
  race,
  timer,
} from "rxjs";

/** How long the start page may take until it shows the pictures of its list itself, in milliseconds. */
const longestHandover = 2000;

const isThere = (selector: string) => document.querySelector(selector) !== null;
const when = (isReached: () => boolean) =>
  interval(0, animationFrameScheduler).pipe(filter(isReached));

/**
 * The page has drawn the places of the start page. They go once that shows the same, or is used. While its list is still
 * coming, their pictures stand in there.
 */
export async function leaveStartPlaces(): Promise<void> {
  const places = document.querySelector(".start-places");
  if (!places) return;
  const tiles = [...places.querySelectorAll(".product-picture")];
  const filled = [...places.querySelectorAll(".mainTeaser"), ...tiles];
  // Pictures that have not come, or not yet, have no size.
  const getPictures = () =>
    filled
      .flatMap((place) => [...place.querySelectorAll("img")])
      .filter(({ naturalWidth }) => naturalWidth > 0);
  const findTaken = ({ src }: HTMLImageElement) =>
    [...document.images].find((image) => image.src === src && image.matches("start-page .loaded"));
  // Back or Forward has led to another screen meanwhile, or there is no list to show.
  const isElsewhere = () => !isThere("start-page product-list");

  await firstValueFrom(when(() => isThere("main")));
  const isListComing = () => isThere("main [aria-busy=true]");
  if (isListComing()) {
    const emptyTiles = document.querySelectorAll("main [aria-busy=true] .product-picture");
    for (const [index, tile] of tiles.entries()) emptyTiles[index]?.replaceWith(tile);
    places.remove();
    await firstValueFrom(when(() => !isListComing()));
  }
  const end = await firstValueFrom(
    race(
      when(() => isElsewhere() || getPictures().every(findTaken)).pipe(
        // They are drawn at the end of this frame.
        delay(0, animationFrameScheduler),
      ),
      timer(longestHandover),
      fromEvent(window, "pointerdown"),
      fromEvent(window, "keydown"),
    ),
  );
  places.remove();
  document.body.classList.remove("has-start-places");
  const tapped = getPictures().find((picture) => picture.matches(".tapped"));
  if (!tapped || end instanceof Event) return;
  // The customer may be asked about cookies by now.
  await firstValueFrom(when(() => nuvel.ui.layers.getModalLayers().length === 0));
  findTaken(tapped)?.click();
}
