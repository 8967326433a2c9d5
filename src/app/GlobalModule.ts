/** The older framework's main module: every older component, directive, service and filter is registered here. */
export const GlobalModule = angular.module("GlobalModule", ["ngTouch", "ngAnimate", "ngDialog"]);
