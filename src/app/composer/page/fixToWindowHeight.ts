import { debounceTime, fromEvent, merge, startWith } from "rxjs";

/** Milliseconds. */
const SCROLL_PAUSE = 500;

/** Mobile Safari scrolls a page under its own bars. Keeps the page in the window until the result is called. */
export function fixToWindowHeight(): () => void {
  const { body } = document;
  const scrollEnds = fromEvent(window, "scroll").pipe(debounceTime(SCROLL_PAUSE));
  const watch = merge(fromEvent(window, "resize"), scrollEnds)
    .pipe(startWith(null))
    .subscribe(() => {
      Object.assign(body.style, { height: `${window.innerHeight}px`, top: "0px" });
      body.scrollTop = 0;
    });
  return () => {
    watch.unsubscribe();
    body.style.height = "";
  };
}
