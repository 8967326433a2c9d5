import { GlobalModule } from "../../utils/bridge/GlobalModule";

/** Makes the older toolkit's widget that its element names, and ends it with the screen. */
GlobalModule.directive("nuvelUiElement", () => ({
  restrict: "A",
  link(scope, element) {
    const widget = nuvel.ui.get(element[0]);
    scope.$on("$destroy", () => {
      if (!widget?.isDestroyed()) widget?.destroy();
    });
  },
}));
