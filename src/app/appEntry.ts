import "./utils/zones/zones";
import { startApplication } from "./startup/startApplication";
import { GlobalModule } from "./utils/bridge/GlobalModule";
import { vrxApp } from "./vrx/VistrelXApp";

// By far the largest script. While it comes, this one asks for the preferences, the session and the catalogue.
const screens = import("./screens");

vrxApp.start = (app, options) =>
  startApplication(app, options, async () => (await screens).startFrameworks(app, options));
vrxApp.initialize({
  mainModule: GlobalModule,
  rootModule: screens.then(({ AppModule }) => AppModule),
});

export default GlobalModule;
