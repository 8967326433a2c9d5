import "./utils/zones/zones";
import "./registrations";
import { AppModule } from "./AppModule";
import { GlobalModule } from "./utils/bridge/GlobalModule";
import { vrxApp } from "./vrx/VistrelXApp";

vrxApp.initialize({ mainModule: GlobalModule, rootModule: AppModule });

export default GlobalModule;
