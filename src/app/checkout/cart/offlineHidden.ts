import { GlobalModule } from "../../GlobalModule";
import { showByConnection } from "../../shared/directives/offlineVisible";

/** Hides its element while the device is offline. */
GlobalModule.directive("offlineHidden", showByConnection(true));
