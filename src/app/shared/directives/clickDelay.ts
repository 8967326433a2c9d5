import { GlobalModule } from "../../utils/bridge/GlobalModule";

/** Lets a click through to the element's own handling only while `isOpen` says so. */
function filterClicks(element: HTMLElement, isOpen: () => boolean): void {
  element.addEventListener(
    "click",
    (event) => {
      if (isOpen()) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    },
    { capture: true },
  );
}

/** "pre-delay" in milliseconds: a tap that opened a screen must not also press the button that appears under it. */
GlobalModule.directive("preDelay", () => ({
  restrict: "A",
  link(_scope, element, attributes) {
    const openTime = performance.now() + Number(attributes["preDelay"]);
    filterClicks(element[0], () => performance.now() >= openTime);
  },
}));

/** "delay" in milliseconds: a second tap in a hurry does not press the button again. */
GlobalModule.directive("delay", () => ({
  restrict: "A",
  link(_scope, element, attributes) {
    let openTime = 0;
    filterClicks(element[0], () => {
      const now = performance.now();
      if (now < openTime) return false;
      openTime = now + Number(attributes["delay"]);
      return true;
    });
  },
}));
