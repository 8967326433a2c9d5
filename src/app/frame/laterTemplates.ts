import { addTemplates } from "../services/templateCache";

// The menu's and the updates' templates.
addTemplates(
  import.meta.glob(["./side/SideNavigation*.ng.html", "../update/dialog/Update*.ng.html"], {
    query: "?raw",
    import: "default",
    eager: true,
  }),
);
