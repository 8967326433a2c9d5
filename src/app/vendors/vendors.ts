import { UAParser } from "ua-parser-js";
import "./jquery";
import "angular";
import "angular-animate";
import "angular-touch";
import "ng-dialog";

/** The older libraries and the application share one copy. */
Object.assign(window, { UAParser });
