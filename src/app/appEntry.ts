import "./utils/zones/zones";
import { startApplication } from "./startup/startApplication";
import { GlobalModule } from "./utils/bridge/GlobalModule";
import { vrxApp } from "./vrx/VistrelXApp";

// By far the largest script. While it comes, this one asks for the preferences, the session and the catalogue.
vrxApp.start = (app, options) => startApplication(app, options, () => import("./screens"));
vrxApp.initialize({ mainModule: GlobalModule });

export default GlobalModule;
