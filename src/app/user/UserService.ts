import type { Router } from "@angular/router";
import type { DeviceStatusService } from "../services/device/DeviceStatusService";
import type { ConfirmService } from "../services/dialog/ConfirmService";
import type { DialogService } from "../services/dialog/DialogService";
import { inject, service } from "../utils/bridge/marks";
import { _osx } from "../utils/globals";
import { idle } from "../utils/idle";
import { StorageListenerList } from "../utils/StorageListenerList";
import { addUrlParameter } from "../utils/urlParameter";
import type { VistrelXApp } from "../vrx/VistrelXApp";
import { type AddressFieldInfo, readAccountFields, readAddressFields } from "./addressFields";
import { LoginDialogNextAction, type LoginDialogResult } from "./login/LoginDialogResult";
import type { RegistrationFormModel } from "./registration/RegistrationFormModel";
import { getNoSalutation, swapSalutation } from "./salutation";
import {
  createEmptyUser,
  mapFormValues,
  type PasswordValues,
  type RegisterValues,
} from "./userRecord";

type User = qem.user.User;
type Countries = readonly qem.user.Country[];

/** The customer's account and the session that it lives in, and the lists that all address forms offer. */
@service()
@inject("DeviceStatusService", "DialogService", "vrxApp", "ConfirmService", "Router")
export class UserService {
  /** Stays when the session runs out: the external checkout still asks for its handle. */
  user = this.generateEmptyUser();
  userLoaded = false;
  /** Told every answer of `getSessionStatus`, be it new or not. */
  readonly loggedInListenerList = new StorageListenerList<boolean>(false);
  /** Told when the customer has logged out: whoever keeps something of theirs forgets it. */
  readonly logoutListeners = new nuvel.ListenerList<void>();

  readonly externalLostPasswordUrl = this.read(["user", "externalLostPasswordUrl"], "");
  readonly externalRegisterUrl = this.read(["user", "externalRegisterUrl"], "");
  readonly showUserRegistration = this.read(["isAvailable", "userRegistration"], true);
  private readonly loginByUsernameAllowed = this.read(["user", "loginByUsernameAllowed"], false);
  private readonly supportsGeoBlocking = ["shippingCountry", "billingCountry"].every((field) =>
    this.read(["addressFormFields", field], false),
  );
  private readonly registerFields = readAddressFields(this.vrxApp, "showInRegister");
  private readonly shippingFields = readAddressFields(this.vrxApp, "showInShipping");
  private readonly billingFields = readAddressFields(this.vrxApp, "showInBilling");

  private countries: Countries = [];
  private shippingCountries: Countries = [];
  private provinces: ReadonlyMap<string, readonly string[]> = new Map();
  private salutations: readonly string[] = [];
  private targetUrl = "/";
  private checkoutMode = false;

  constructor(
    deviceStatus: Pick<DeviceStatusService, "waitDeviceOnline">,
    private readonly dialogs: Pick<DialogService, "openWithPromiseEx">,
    private readonly vrxApp: Pick<
      VistrelXApp,
      "getBrandingValue" | "runtime" | "locale" | "country"
    >,
    private readonly confirms: Pick<ConfirmService, "alert">,
    private readonly router: Pick<Router, "navigateByUrl">,
  ) {
    if (vrxApp.runtime === "osx") {
      _osx?.notifications.registerCallback(() => this.leaveAccount(), "VRMenuLogoutClicked");
    }
    // What fails here is asked for again by the first screen that needs it.
    deviceStatus
      .waitDeviceOnline()
      // The first screen needs none of this, and would wait for each answer.
      .then(idle)
      .then(() => this.openSession())
      .then(() => qem.post(qem.core.paths.session.locale(vrxApp.locale)))
      .then(() => Promise.all([this.getUser(), this.getSalutations(), this.getCountries()]))
      .catch(() => undefined);
  }

  private read<T>(path: readonly string[], defaultValue: T): T {
    return this.vrxApp.getBrandingValue(path, defaultValue);
  }

  /** Opens the session, or brings the open one up to date. */
  async openSession(): Promise<qem.core.Session> {
    const { session } = qem.core;
    await (session.isOpen() ? session.update() : session.open());
    session.enableKeepAlive();
    this.getSessionStatus();
    return session;
  }

  /** Whether a customer is logged in, as far as the server has last said. */
  getSessionStatus(): boolean {
    const { session } = qem.core;
    const loggedIn = session.isOpen() && session.isAuthenticated();
    this.loggedInListenerList.trigger(loggedIn);
    return loggedIn;
  }

  /**
   * Before anything goes into the customer's account: returns whether they are logged in, after the dialogs where nobody
   * was. An account without a password is good for an order, but not for what must be found again once the session has
   * ended.
   */
  async askUserToLogin(needsPassword = false, beforeAsking = () => {}): Promise<boolean> {
    const session = await this.openSession();
    if (this.getSessionStatus() && !(needsPassword && session.isOneOrderUser())) {
      if (await this.isStillLoggedIn()) return true;
      beforeAsking();
      await this.confirms.alert(nuvel.message("app.user.otherAccount"));
      return false;
    }
    const { loginDialog, registrationDialog } = await import("./dialogs");
    beforeAsking();
    const { result, nextAction } = await this.dialogs.openWithPromiseEx<LoginDialogResult>({
      ...loginDialog,
      defaultCloseResult: { result: false, nextAction: LoginDialogNextAction.NONE },
    });
    switch (nextAction) {
      case LoginDialogNextAction.NONE:
        return result;
      case LoginDialogNextAction.REGISTRATION:
        return this.dialogs.openWithPromiseEx({ ...registrationDialog, defaultCloseResult: false });
      default:
        throw new Error(`Handling for "nextAction"=${nextAction} is undefined`);
    }
  }

  /**
   * Whether the session is in the account that this window shows. All windows of a browser share it, so another one may
   * have logged somebody else in.
   */
  async isStillLoggedIn(): Promise<boolean> {
    await this.openSession();
    if (!this.getSessionStatus()) return false;
    const { id } = await this.getUser();
    return id === (await this.loadUser()).id;
  }

  /** A refusal rejects with the text to show. */
  async login(username: string, password: string): Promise<User> {
    await this.openSession();
    const user = await new Promise<User>((resolve, reject) =>
      qem.user.userService.login(username, password, resolve, ([message]) => reject(message)),
    );
    this.setUser(user);
    return this.user;
  }

  /** By the customer's own wish. An editor asks before it is left, and can still save into the account. */
  async leaveAccount(): Promise<boolean> {
    try {
      const hasLeft = await this.router.navigateByUrl("/", { onSameUrlNavigation: "reload" });
      return hasLeft && (await this.logout());
    } catch {
      // The menus still show the customer as logged in.
      return false;
    }
  }

  async logout(isWished = true): Promise<true> {
    try {
      await new Promise<void>((resolve, reject) => qem.user.userService.logout(resolve, reject));
    } catch (error) {
      // Without a word it would pass for done, and the next person be in the account.
      if (isWished) this.confirms.alert(nuvel.message("app.user.error.serverNotAvalailable"));
      throw error;
    }
    this.loggedInListenerList.trigger(false);
    this.user = this.generateEmptyUser();
    this.userLoaded = false;
    this.logoutListeners.trigger();
    return true;
  }

  /** Returns the address to which the reminder went. */
  lostPassword(login: string): Promise<string> {
    return new Promise((resolve, reject) =>
      qem.user.userService.lostPassword(login).done(resolve, reject),
    );
  }

  async getUser(): Promise<User> {
    if (this.getSessionStatus() && !this.userLoaded) this.setUser(await this.loadUser());
    return this.user;
  }

  private loadUser(): Promise<User> {
    return new Promise((resolve, reject) =>
      qem.user.userService.loadUser(resolve, ([message]) => reject(message)),
    );
  }

  /** What screens may show and change: another window may have changed the account since, or the customer. */
  async getLoggedInUser(): Promise<User> {
    await this.openSession();
    if (!this.getSessionStatus()) return this.generateEmptyUser();
    this.userLoaded = false;
    return this.getUser();
  }

  setUser(user: User): void {
    this.loggedInListenerList.trigger(true);
    this.user = this.fixSalutationValue(user, true);
    this.userLoaded = true;
  }

  /** Registers a new customer, or changes the account. Rejects with a text or with the messages of each field. */
  async saveUser(
    userData: RegisterValues,
    passwordData: PasswordValues,
    acceptNewsletter: boolean,
  ): Promise<User> {
    const record = this.mapUserData(userData, passwordData, acceptNewsletter);
    const saved = await new Promise<User>((resolve, reject) =>
      qem.user.userService.saveUser(record, resolve, reject),
    );
    this.setUser(saved);
    return this.user;
  }

  mapUserData(
    userData: RegisterValues,
    passwordData: PasswordValues,
    acceptNewsletter: boolean,
  ): User {
    const present = this.getSessionStatus() ? this.user : this.generateEmptyUser();
    const user = mapFormValues(present, userData, passwordData, this.countries);
    user.acceptNewsletter = acceptNewsletter;
    return this.fixSalutationValue(user, false);
  }

  fixSalutationValue(user: User, fromServer: boolean): User {
    swapSalutation(user.address, fromServer);
    return swapSalutation(user, fromServer);
  }

  generateEmptyUser(): User {
    return createEmptyUser();
  }

  async generateRegistrationFormAndFields(pwMandatory: boolean): Promise<RegistrationFormModel> {
    const [{ createRegistrationFormModel }, [countries, shippingCountries], salutations, user] =
      await Promise.all([
        import("./registration/RegistrationFormModel"),
        this.getCountries(),
        this.getSalutations(),
        this.getLoggedInUser(),
      ]);
    const isRegistered = user === this.user;
    return createRegistrationFormModel({
      fields: isRegistered ? readAccountFields(this.vrxApp) : this.registerFields,
      countries,
      shippingCountries,
      salutations,
      user,
      isRegistered,
      hasLoginName: this.loginByUsernameAllowed,
      needsPassword: pwMandatory || (!isRegistered && !this.read(["user", "oneTimeUser"], true)),
    });
  }

  /** Those for billing and those for shipping, the shop's own first. */
  async getCountries(): Promise<readonly [Countries, Countries]> {
    if (this.countries.length === 0) {
      const all = await new Promise<Countries>((resolve, reject) =>
        qem.user.userAddressService.loadCountries(resolve, reject),
      );
      const isOwn = ({ id }: qem.user.Country) => id === this.vrxApp.country;
      const sorted = [...all.filter(isOwn), ...all.filter((country) => !isOwn(country))];
      const isUnlimited = !this.supportsGeoBlocking;
      this.countries = sorted.filter((country) => isUnlimited || country.forBilling);
      this.shippingCountries = sorted.filter((country) => isUnlimited || country.forShipping);
      this.provinces = new Map(
        all.map(({ id, subdivisions }) => [id, subdivisions.map((each) => each.canonicalAreaName)]),
      );
    }
    return [this.countries, this.shippingCountries];
  }

  /** Known once the countries are loaded. */
  getProvincesByCountryId(countryId: string): readonly string[] | undefined {
    return this.provinces.get(countryId);
  }

  /** The placeholder for none stands first. */
  async getSalutations(): Promise<readonly string[]> {
    if (this.salutations.length === 0) {
      const salutations = await new Promise<string[]>((resolve, reject) =>
        qem.user.userAddressService.loadSalutations(resolve, reject),
      );
      this.salutations = [getNoSalutation(), ...salutations];
    }
    return this.salutations;
  }

  getRegisterFields(): readonly AddressFieldInfo[] {
    return this.registerFields;
  }

  getShippingFields(): readonly AddressFieldInfo[] {
    return this.shippingFields;
  }

  getBillingFields(): readonly AddressFieldInfo[] {
    return this.billingFields;
  }

  isLoginByUsernameAllowed(): boolean {
    return this.loginByUsernameAllowed;
  }

  /** Where to go after the next login or registration. */
  setTargetUrl(url: string, isCheckoutMode = false): void {
    this.targetUrl = url;
    if (isCheckoutMode) this.checkoutMode = true;
  }

  /** Can be read only once, and ends the checkout mode. */
  getTargetUrl(): string {
    const { targetUrl } = this;
    this.targetUrl = "/";
    this.checkoutMode = false;
    return targetUrl;
  }

  isInCheckoutMode(): boolean {
    return this.checkoutMode;
  }

  /** The retailer's own pages know the customer by this handle; the platform's have the session. */
  async addExternalUserHandleIdToUrl(url: string): Promise<string> {
    const { externalUserHandleId } = await this.getUser().catch((error) => {
      console.error(error);
      throw "error getting user";
    });
    return externalUserHandleId === null || url.includes(qem.getSecureBaseUrl())
      ? url
      : addUrlParameter(url, "userHandleId", externalUserHandleId);
  }
}
