import {
  animationFrameScheduler,
  delay,
  filter,
  fromEvent,
  interval,
  merge,
  race,
  take,
  timer,
} from "rxjs";

/** How long the start page may take until it shows the pictures of its places itself, in milliseconds. */
const longestHandover = 2000;

/** The page has drawn the places of the start page. They go once that shows the same, or is used. */
export function leaveStartPlaces(): void {
  const places = document.querySelector(".start-places");
  if (!places) return;
  // Pictures that have not come, or not yet, have no size.
  const isShown = ({ naturalWidth }: HTMLImageElement) => naturalWidth > 0;
  const findTaken = ({ src }: HTMLImageElement) =>
    [...document.images].find((image) => image.src === src && image.matches("main .loaded"));
  // Back or Forward has led to another screen meanwhile, which shows none of them.
  const isElsewhere = () => !document.querySelector("start-page");
  const handover = interval(0, animationFrameScheduler).pipe(
    filter(() => document.querySelector("main") !== null),
    filter(
      () => isElsewhere() || [...places.querySelectorAll("img")].filter(isShown).every(findTaken),
    ),
    // They are drawn at the end of this frame.
    delay(0, animationFrameScheduler),
  );
  const use = merge(fromEvent(window, "pointerdown"), fromEvent(window, "keydown"));
  race(handover, timer(longestHandover), use)
    .pipe(take(1))
    .subscribe((reason) => {
      places.remove();
      document.body.classList.remove("has-start-places");
      const tapped = places.querySelector<HTMLImageElement>(".tapped");
      if (tapped && !(reason instanceof Event)) findTaken(tapped)?.click();
    });
}
