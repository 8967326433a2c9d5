import { showByConnection } from "../../shared/directives/offlineVisible";
import { GlobalModule } from "../../utils/bridge/GlobalModule";

/** Hides its element while the device is offline. */
GlobalModule.directive("offlineHidden", showByConnection(true));
