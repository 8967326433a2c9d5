import { GlobalModule } from "../../GlobalModule";
import "./templateVariants";

/** Every template of the older framework, by file name. */
const templates = import.meta.glob<string>("/**/*.ng.html", {
  query: "?raw",
  import: "default",
  eager: true,
});

GlobalModule.run([
  "$templateCache",
  (cache: angular.ITemplateCacheService) => {
    for (const [path, template] of Object.entries(templates)) {
      cache.put(path.slice(path.lastIndexOf("/") + 1), template);
    }
  },
]);
