import { addTexts } from "./addTexts";
import { application } from "./application";
import { cart } from "./cart";
import { device } from "./device";
import { dialogs } from "./dialogs";
import { errors } from "./errors";
import { navigation } from "./navigation";
import { platform } from "./platform";
import { services } from "./services";
import { settings } from "./settings";
import { shared } from "./shared";
import { shop } from "./shop";
import { toolkit } from "./toolkit";
import { update } from "./update";
import { user } from "./user";
import { widgets } from "./widgets";

// The texts of the start page and of what opens from it.
addTexts([
  application,
  cart,
  device,
  dialogs,
  errors,
  navigation,
  platform,
  services,
  settings,
  shared,
  shop,
  toolkit,
  update,
  user,
  widgets,
]);
