import { GlobalModule } from "../../utils/bridge/GlobalModule";

/** By number: while somebody composes a character, the Enter key has another one. */
const enterKey = 13;

GlobalModule.directive("ngEnter", () => ({
  restrict: "A",
  link(scope, element, attributes) {
    element.on("keydown keypress", (event) => {
      if (event.which !== enterKey) return;
      scope.$apply(() => scope.$eval(attributes["ngEnter"], { $event: event }));
      // Otherwise the key press of the same stroke would follow.
      event.preventDefault();
    });
  },
}));
