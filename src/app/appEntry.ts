import "zone.js";
import "./common/templates/templates";
import "./common/main/MainApp";
import { AppModule } from "./AppModule";
import { GlobalModule } from "./GlobalModule";
import { startFrameworks } from "./vrx/startup/frameworks";

startFrameworks(GlobalModule, AppModule);

export default GlobalModule;
