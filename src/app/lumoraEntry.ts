import "./vendors/vendors";
// biome-ignore lint/style/noRestrictedImports: this script stands alone, so it holds the only copy of the older libraries
import "@/qem/global";
import "./utils/zones/zones";
import { AppModule } from "./AppModule";
import * as screens from "./screens";
import { setPublicPath } from "./startup/loadScript";
import { startApplication } from "./startup/startApplication";
import styles from "./styles/application.css?inline";
import { GlobalModule } from "./utils/bridge/GlobalModule";
import { vrxApp } from "./vrx/VistrelXApp";

setPublicPath(import.meta.env.BASE_URL);
vrxApp.start = (app, options) => startApplication(app, options, async () => screens);

const style = document.createElement("style");
// The root, whose font size texts follow elsewhere, is the retailer's here.
style.textContent = `${styles} :root { --text-pixel: 1px; }`;
document.head.append(style);

// The hosting page starts the application, with options of its own.
Object.assign(window, { appModule: AppModule });

export default GlobalModule;
