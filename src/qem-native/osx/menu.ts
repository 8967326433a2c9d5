import { osx } from "./container";

interface MenuItem {
  enabled?: boolean;
  /** The route that it opens. */
  action?: string;
}

const LOGIN = "app.sideNavigation.login.text";
const REGISTER = "app.sideNavigation.register.text";
const SEARCH_UPDATE = "app.sideNavigation.searchUpdate.text";
const COOKIES = "app.cookie.consent.preferences.text";

const titlesWhenLoggedIn: Readonly<Record<string, string>> = {
  [REGISTER]: "app.sideNavigation.userData.text",
  [LOGIN]: "app.sideNavigation.logout.text",
};

/** By the key of their title. */
const items: Record<string, MenuItem> = {
  [LOGIN]: {},
  [REGISTER]: { action: "/user/registration" },
  [SEARCH_UPDATE]: {},
  [COOKIES]: {},
  "app.navigation.loadProject": { action: "/project" },
};

/** The container asks this for its menu bar's titles, and tells it what was chosen. */
export const menu = {
  items,

  isAuthenticated: (): boolean => qem.core.session.isAuthenticated(),

  /** A JSON text. */
  itemProperties(identifier: string): string {
    if (!Object.hasOwn(items, identifier)) return "{}";
    const key = (menu.isAuthenticated() && titlesWhenLoggedIn[identifier]) || identifier;
    return JSON.stringify({
      title: nuvel.message(key),
      enabled: items[identifier].enabled ?? true,
    });
  },

  setItemProperty<Name extends keyof MenuItem>(
    identifier: string,
    name: Name,
    value: MenuItem[Name],
  ): void {
    if (Object.hasOwn(items, identifier)) items[identifier][name] = value;
  },

  action(identifier: string): void {
    const { notifications, general } = osx();
    const isAccount = identifier === REGISTER && menu.isAuthenticated();
    const route = isAccount ? "/user/myAccount" : items[identifier]?.action;
    if (route) location.hash = route;
    else if (identifier === LOGIN) {
      if (menu.isAuthenticated()) notifications.postNotification("VRMenuLogoutClicked");
      else location.hash = "/user/login";
    } else if (identifier === SEARCH_UPDATE) notifications.postNotification("VRMenuUpdateClicked");
    else if (identifier === COOKIES) notifications.postNotification("VRMenuCCPreferencesClicked");
    else general.logError(`No action found for identifier: ${identifier}`);
  },
};
