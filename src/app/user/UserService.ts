import { service } from "../utils/bridge/marks";
import { StorageListenerList } from "../utils/StorageListenerList";
import { vrxApp } from "../vrx/VistrelXApp";

/** Who uses the application, and whether the platform knows them. */
@service()
export class UserService {
  readonly loggedInListenerList = new StorageListenerList<boolean>(false);
  readonly showUserRegistration = vrxApp.getBrandingValue(
    ["isAvailable", "userRegistration"],
    true,
  );
  readonly externalRegisterUrl = vrxApp.getBrandingValue(["user", "externalRegisterUrl"], "");

  async openSession(): Promise<void> {
    const { session } = qem.core;
    if (session.isOpen()) {
      await session.update();
    } else {
      await session.open();
      session.enableKeepAlive();
    }
    this.getSessionStatus();
  }

  getSessionStatus(): boolean {
    const { session } = qem.core;
    const loggedIn = session.isOpen() && session.isAuthenticated();
    this.loggedInListenerList.trigger(loggedIn);
    return loggedIn;
  }

  async logout(): Promise<boolean> {
    await qem.post("qem/user/logout");
    this.loggedInListenerList.trigger(false);
    return true;
  }

  async addExternalUserHandleIdToUrl(url: string): Promise<string> {
    return url;
  }
}
