import { animationFrameScheduler, filter, firstValueFrom, fromEvent, interval } from "rxjs";

const when = (isReached: () => boolean) =>
  firstValueFrom(interval(0, animationFrameScheduler).pipe(filter(isReached)));

/**
 * The page has drawn the places of the start page, which go once that is there. While its list is still coming, the first
 * pictures stand in its empty tiles. What was tapped in the meantime opens then.
 */
export async function leaveStartPlaces(): Promise<void> {
  const places = document.querySelector(".start-places");
  if (!places) return;
  await when(() => document.querySelector("main") !== null);
  const comingList = "start-page [aria-busy=true]";
  const emptyTiles = document.querySelectorAll(`${comingList} .product-picture`);
  for (const [index, tile] of places.querySelectorAll(".product-picture").entries()) {
    emptyTiles[index]?.replaceWith(tile);
  }
  places.remove();

  const loader = document.querySelector<HTMLElement>("body > .loader")!;
  const findTapped = () =>
    [...document.querySelectorAll<HTMLImageElement>("start-page img.fade-in")].find(
      ({ src }) => src === loader.dataset["tapped"],
    );
  const forgetTap = () => {
    delete loader.dataset["tapped"];
    loader.classList.remove("visible");
  };
  // Whoever presses something else wants that instead. One of the first pictures hears of it afterwards.
  const presses = fromEvent(document.querySelector("main-app")!, "click", { capture: true });
  const forgetting = presses.subscribe(forgetTap);
  const isComing = () => !findTapped() && document.querySelector(comingList) !== null;
  // A dialog may lie above it by now.
  await when(() => !isComing() && nuvel.ui.layers.getModalLayers().length === 0);
  forgetting.unsubscribe();
  const tapped = findTapped();
  forgetTap();
  tapped?.click();
}
