import { GlobalModule } from "../../utils/bridge/GlobalModule";

/** The next screen may be there before the last one has gone, so a class can have several holders. */
const holders = new Map<string, number>();

function count(name: string, change: number): void {
  const total = (holders.get(name) ?? 0) + change;
  holders.set(name, total);
  document.body.classList.toggle(name, total > 0);
}

/**
 * Gives the body these classes until the result is called. Style sheets use them in place of `body:has(…)`,
 * with which every change anywhere in the page makes the browser search and restyle the document.
 */
export function holdBodyClasses(classes: string): () => void {
  const names = classes.match(/\S+/g) ?? [];
  for (const name of names) count(name, 1);
  return () => {
    for (const name of names) count(name, -1);
  };
}

GlobalModule.directive("bodyClass", () => ({
  restrict: "A",
  link(scope, _element, attributes) {
    let release: (() => void) | undefined;
    attributes.$observe<string>("bodyClass", (classes = "") => {
      release?.();
      release = holdBodyClasses(classes);
    });
    scope.$on("$destroy", () => release?.());
  },
}));
