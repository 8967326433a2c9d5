import { addTemplates } from "./common/templates/templateCache";

// The templates of the application's frame, which the first screen needs. Lazily loaded features add their own.
addTemplates(
  import.meta.glob(["./{common,frame,shared,update}/**/*.ng.html"], {
    query: "?raw",
    import: "default",
    eager: true,
  }),
);
