import { directive, inject } from "../../utils/bridge/marks";
import { openExternalLink } from "../../vrx/externalLink";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

/** Opens the URL of its attribute outside the application, whatever its element would do on a click. */
@directive()
@inject("$element", "$attrs", "vrxApp")
export class ExternalLink {
  constructor(element: JQuery, attributes: angular.IAttributes, vrxApp: VistrelXApp) {
    element.on("click", (event) => {
      event.preventDefault();
      openExternalLink(attributes["externalLink"], vrxApp);
    });
  }
}
