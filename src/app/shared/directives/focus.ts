import { GlobalModule } from "../../utils/bridge/GlobalModule";

interface FocusedModel extends angular.INgModelController {
  $focused?: boolean;
}

/** Tells a form whether the field has the focus, as a flag of its model and as a class. */
GlobalModule.directive("ngFocused", () => ({
  restrict: "A",
  require: "ngModel",
  link(scope, element, _attributes, controller) {
    const model = controller as FocusedModel;
    const setFocused = (focused: boolean) => {
      element.toggleClass("ng-focused", focused);
      // The focus may move while changes are being propagated.
      scope.$evalAsync(() => {
        model.$focused = focused;
      });
    };
    model.$focused = false;
    element.on("focus", () => setFocused(true)).on("blur", () => setFocused(false));
  },
}));

/** Gives the element the focus each time the expression becomes true. */
GlobalModule.directive("autoFocus", [
  "$timeout",
  ($timeout: angular.ITimeoutService) => ({
    restrict: "A",
    link(scope, element, attributes) {
      scope.$watch(attributes["autoFocus"], (wanted) => {
        // What the same change shows can take the focus only afterwards.
        if (wanted) $timeout(() => element[0].focus(), 0, false);
      });
    },
  }),
]);
