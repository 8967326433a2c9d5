import { application } from "./application";
import { comingSoon } from "./comingSoon";
import { dialogs } from "./dialogs";
import { errors } from "./errors";
import { navigation } from "./navigation";
import { platform } from "./platform";
import { services } from "./services";
import { settings } from "./settings";
import { shop } from "./shop";
import { toolkit } from "./toolkit";
import { update } from "./update";
import { widgets } from "./widgets";

/** The texts on screen by message key. Each subject has a file of its own. */
nuvel.localizedMessages["fr"] = {
  ...application,
  ...comingSoon,
  ...dialogs,
  ...errors,
  ...navigation,
  ...platform,
  ...services,
  ...settings,
  ...shop,
  ...toolkit,
  ...update,
  ...widgets,
};
