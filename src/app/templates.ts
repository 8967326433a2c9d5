import { addTemplates } from "./services/templateCache";

// The templates of the application's frame, which the first screen needs. Lazily loaded features add their own.
addTemplates(
  import.meta.glob(["./{frame,services,shared,update}/**/*.ng.html"], {
    query: "?raw",
    import: "default",
    eager: true,
  }),
);
