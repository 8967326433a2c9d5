import { GlobalModule } from "../../utils/bridge/GlobalModule";

/**
 * Keeps the error "backend", which a page sets on a dirty field that the server refused, through later
 * validations, until the customer works on that field.
 */
GlobalModule.directive("backendValidation", () => ({
  restrict: "A",
  require: "ngModel",
  link(scope, element, _attributes, controller) {
    const field = controller as angular.INgModelController;
    field.$validators["backend"] = () => field.$pristine || !field.$error["backend"];
    element.on("change keydown", () => {
      field.$setValidity("backend", true);
      scope.$evalAsync();
    });
  },
}));
