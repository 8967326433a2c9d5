import { GlobalModule } from "../../utils/bridge/GlobalModule";

interface DialogScope extends angular.IScope {
  dialog?: nuvel.ui.Dialog;
  onShow?: unknown;
}

/** Where the older toolkit finds out what to make of an element. */
const widgetClass = "data-nuvel-ui";

/**
 * Makes a modal dialog of the older toolkit out of an element of a template. Whoever opens it does so
 * through the toolkit. With "noclose" set to "true" the user can't close it.
 */
GlobalModule.directive("nuvelDialog", [
  "$animate",
  ($animate: angular.animate.IAnimateService) => ({
    restrict: "EA",
    compile(template) {
      template.attr(widgetClass, "nuvel.ui.Dialog").addClass("ng-animate-enabled");
      return (scope: DialogScope, element: JQuery, attributes: angular.IAttributes) => {
        const dialog = nuvel.ui.get(element[0], nuvel.ui.Dialog)!;
        dialog.setModal(true).setAutoClose(true).setDraggable(false);
        scope.dialog = dialog;

        const closeButton = createCloseButton();
        dialog.getCloseButton().getElement().replaceWith(closeButton);
        element.wrapInner('<div class="inner"></div>');
        if (attributes["titleKey"]) dialog.setTitle(nuvel.message(attributes["titleKey"]));

        scope.$watch(
          () => attributes["noclose"] !== "true",
          (closable) => {
            closeButton.style.display = closable ? "block" : "none";
            dialog.setAutoClose(closable);
          },
        );

        const close = (event: Event) => {
          // A finger's tap is followed by a click, which would meet what lies under the dialog.
          event.preventDefault();
          if (!element.hasClass("open")) return;
          element.removeClass("open");
          scope.$applyAsync(() => {
            $animate.addClass(element, "closed").then(() => {
              if (!dialog.isDestroyed()) dialog.close();
            });
          });
        };
        closeButton.addEventListener("click", close);
        closeButton.addEventListener("touchend", close);

        dialog.onShow().add(() => {
          dialog.updateLayout();
          element.addClass("open").removeClass("closed");
          if (typeof scope.onShow === "function") scope.onShow();
        });
        // Escape and a tap beside it close it without the animation.
        dialog.onHide().add(() => element.removeClass("open"));
        scope.$on("$destroy", () => {
          if (!dialog.isDestroyed()) dialog.destroy();
          // Once opened, it is no longer inside the screen that goes away.
          element.remove();
        });
      };
    },
  }),
]);

function createCloseButton(): HTMLButtonElement {
  const button = document.createElement("button");
  button.type = "button";
  button.className = "close-button";
  button.ariaLabel = nuvel.message("app.dialog.close.text");
  return button;
}
