import { showByConnection } from "../../common/directives/offlineVisible";
import { GlobalModule } from "../../GlobalModule";

/** Hides its element while the device is offline. */
GlobalModule.directive("offlineHidden", showByConnection(true));
