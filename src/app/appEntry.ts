import "./utils/zones/zones";
import "./registrations";
import { AppModule } from "./AppModule";
import { startApplication } from "./startup/startApplication";
import { GlobalModule } from "./utils/bridge/GlobalModule";
import { vrxApp } from "./vrx/VistrelXApp";

vrxApp.start = startApplication;
vrxApp.initialize({ mainModule: GlobalModule, rootModule: AppModule });

export default GlobalModule;
