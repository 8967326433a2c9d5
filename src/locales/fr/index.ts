import { application } from "./application";
import { comingSoon } from "./comingSoon";
import { dialogs } from "./dialogs";
import { errors } from "./errors";
import { navigation } from "./navigation";
import { services } from "./services";
import { settings } from "./settings";
import { shop } from "./shop";
import { update } from "./update";

/** The texts on screen by message key. Each subject has a file of its own. */
nuvel.localizedMessages["fr"] = {
  ...application,
  ...comingSoon,
  ...dialogs,
  ...errors,
  ...navigation,
  ...services,
  ...settings,
  ...shop,
  ...update,
};
