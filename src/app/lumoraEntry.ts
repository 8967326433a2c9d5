import "zone.js";
import "./registrations";
import { AppModule } from "./AppModule";
import { GlobalModule } from "./GlobalModule";
import "./vrx/VistrelXApp";

// The hosting page starts the application, with options of its own.
Object.assign(window, { appModule: AppModule });

export default GlobalModule;
