import { addTemplates } from "../services/templateCache";

// What the first screen shows of the frame.
addTemplates(
  import.meta.glob(
    [
      "../{frame,services,shared}/**/*.ng.html",
      "../update/dialog/OfflineDialog.ng.html",
      "!./side/SideNavigation*",
    ],
    { query: "?raw", import: "default", eager: true },
  ),
);
