import type { SideNavigationService } from "../../services/SideNavigationService";
import { GlobalModule } from "../../utils/bridge/GlobalModule";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

/** A scrolling row of buttons, which takes no input while the main menu is open. It shares its host's scope. */
GlobalModule.directive("largeToolbar", [
  "SideNavigationService",
  "vrxApp",
  (sideNavigation: SideNavigationService, vrxApp: VistrelXApp) => ({
    restrict: "E",
    transclude: true,
    template: `
      <div class="large-toolbar-row" scroll-indicator transclude-scope></div>
      <div class="large-toolbar-overlay" ng-if="disabled"></div>`,
    link(hostScope: angular.IScope) {
      const scope = Object.assign(hostScope, { vrxApp, disabled: false });
      const cover = (isOpen: boolean) => {
        scope.disabled = isOpen;
        scope.$applyAsync();
      };
      sideNavigation.onSideNavigationToggled.add(cover, null, scope);
    },
  }),
]);

/** Like "ng-transclude", but the content gets the scope of this element instead of a new one. */
GlobalModule.directive("transcludeScope", () => ({
  restrict: "EAC",
  link(scope, element, _attributes, _controller, transclude) {
    if (!transclude) {
      throw new Error(
        "Illegal use of TranscludeScope directive in the template! No parent directive that requires a transclusion found.",
      );
    }
    transclude(scope, (content) => element.empty().append(content!));
  },
}));
