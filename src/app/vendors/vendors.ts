import { UAParser } from "ua-parser-js";
import "./jquery";
import "angular";
import "angular-animate";
import "angular-touch";
import "ng-dialog";
import { addAriaProperties } from "./ariaProperties";

/** The older libraries and the application share one copy. */
Object.assign(window, { UAParser });
if (!("ariaLabel" in Element.prototype)) addAriaProperties(Element.prototype);
