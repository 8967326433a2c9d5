import { afterEach, describe, expect, it, vi } from "vitest";
import "@/locales/fr";
import { createApp, useShop } from "../testing/application";
import "../utils/promiseDone";
import type { DropdownFormField } from "./registration/formFields";
import { showServerErrors } from "./registration/serverErrors";
import { UserService } from "./UserService";

useShop();

const shown = { showInRegister: true };
const addressFormFields = {
  salutation: { ...shown, list: "salutations" },
  zip: { ...shown, mandatory: true },
  country: { ...shown, list: "countries" },
  province: { ...shown, mandatory: true, list: "provinces" },
};

const alert = vi.fn(async () => true as const);
/** Whether the screen lets the customer go. */
const navigateByUrl = vi.fn(async () => true);

function createService(branding: object = {}, country = "FR"): UserService {
  Object.assign(nuvel, { messages: nuvel.localizedMessages["fr"] });
  const app = createApp({
    operator: { id: "1", locale: "fr_FR", country },
    branding: { addressFormFields, ...branding },
  });
  // Its own first requests stay away, and can't come between those of a test.
  const offline = { waitDeviceOnline: () => new Promise<true>(() => {}) };
  return new UserService(
    offline,
    { openWithPromiseEx: vi.fn() },
    app,
    { alert },
    { navigateByUrl },
  );
}

const logIn = (users: UserService) => users.login("marie.durand@example.org", "photos-de-marie");

afterEach(async () => {
  vi.restoreAllMocks();
  await createService().logout();
});

describe("the customer's account", () => {
  it("can be opened without the address that it shows later", async () => {
    const city = { mandatory: true, showInBilling: true };
    const users = createService({ addressFormFields: { zip: addressFormFields.zip, city } });
    const getFields = async () => {
      const { registerFormFields } = await users.generateRegistrationFormAndFields(false);
      return registerFormFields.map(({ key, required }) => [key, required]);
    };
    const email = ["email", true];
    expect(await getFields()).toEqual([["zip", true], email]);
    await logIn(users);
    expect(await getFields()).toEqual([["zip", true], ["city", false], email]);
  });

  it("keeps what its form doesn't show", async () => {
    const users = createService({ user: { loginByUsernameAllowed: true, oneTimeUser: false } });
    const { address } = await logIn(users);
    const { registerForm, passwordForm } = await users.generateRegistrationFormAndFields(false);
    registerForm.patchValue({ zip: "44000", salutation: { key: "", value: " " } });
    expect([registerForm.valid, passwordForm.valid]).toEqual([true, true]);

    const saved = await users.saveUser(registerForm.value, passwordForm.value, true);
    expect(saved).toMatchObject({
      firstname: "Marie",
      salutation: "Non précisée",
      oneOrderUser: false,
    });
    expect(saved.address).toMatchObject({ id: address.id, street: address.street, zip: "44000" });
  });

  it("is shown as another window has left it", async () => {
    const [users, other] = [createService(), createService()];
    await logIn(users);
    const { registerForm, passwordForm } = await other.generateRegistrationFormAndFields(false);
    registerForm.patchValue({ zip: "29200" });
    await other.saveUser(registerForm.value, passwordForm.value, true);
    expect((await users.getLoggedInUser()).address.zip).toBe("29200");
  });

  it("takes nothing while another window has logged somebody else in", async () => {
    const users = createService();
    await logIn(users);
    expect(await users.askUserToLogin()).toBe(true);
    const another = Object.assign(users.generateEmptyUser(), { id: "another" });
    vi.spyOn(qem.user.userService, "loadUser").mockImplementation((answer) => answer(another));
    alert.mockClear();
    expect([await users.askUserToLogin(), alert.mock.calls.length]).toEqual([false, 1]);
    // The customer has looked at that account here.
    await users.getLoggedInUser();
    expect(await users.askUserToLogin()).toBe(true);
  });

  it("is not offered to the next customer when the session has run out", async () => {
    const users = createService({ user: { loginByUsernameAllowed: true } });
    await logIn(users);
    await qem.post("qem/user/logout");
    await users.openSession();

    const { registerForm, registerFormFields } =
      await users.generateRegistrationFormAndFields(false);
    expect(registerForm.value).toMatchObject({ zip: "", email: "" });
    expect(registerFormFields.filter(({ readOnly }) => readOnly)).toEqual([]);
    const record = users.mapUserData(
      { ...registerForm.value, login: "lea" },
      { confirmPassword: "x" },
      false,
    );
    expect(record).toMatchObject({ id: "", firstname: "", oneOrderUser: false });
    expect(record.address.toObject()).toMatchObject({ id: null, street: "", login: "lea" });
  });

  it.each([true, false])("is left when the screen lets the customer go: %s", async (leaves) => {
    const users = createService();
    await logIn(users);
    navigateByUrl.mockResolvedValueOnce(leaves);
    expect([await users.leaveAccount(), users.getSessionStatus()]).toEqual([leaves, !leaves]);
  });

  it("tells who can't be logged out", async () => {
    const users = createService();
    await logIn(users);
    vi.spyOn(qem.user.userService, "logout").mockImplementation((_, fail) => fail?.(new Error()));
    alert.mockClear();
    expect([await users.leaveAccount(), alert.mock.calls.length]).toEqual([false, 1]);
  });

  it.each([
    ["https://shop.example/cart", "https://shop.example/cart?userHandleId=a%40b"],
    ["https://shop.example/cart?x=1", "https://shop.example/cart?x=1&userHandleId=a%40b"],
    [`${location.origin}/cart`, `${location.origin}/cart`],
  ])("is named to the page %s as %s", async (url, expected) => {
    const users = createService();
    expect(await users.addExternalUserHandleIdToUrl(url)).toBe(url);
    users.user.externalUserHandleId = "a@b";
    expect(await users.addExternalUserHandleIdToUrl(url)).toBe(expected);
  });
});

describe("the registration form", () => {
  it("offers the shop's own country first, and with geo-blocking only those that are served", async () => {
    const country = (id: string, forShipping: boolean) =>
      new qem.user.Country(id, id, id, [], true, forShipping);
    vi.spyOn(qem.user.userAddressService, "loadCountries").mockImplementation((answer) =>
      answer([country("FR", true), country("CH", false), country("BE", true)]),
    );
    const listsOf = async (users: UserService) =>
      (await users.getCountries()).map((list) => list.map(({ id }) => id).join());

    expect(await listsOf(createService({}, "BE"))).toEqual(["BE,FR,CH", "BE,FR,CH"]);
    const blocking = { addressFormFields: { billingCountry: {}, shippingCountry: {} } };
    expect(await listsOf(createService(blocking, "BE"))).toEqual(["BE,FR,CH", "BE,FR"]);
  });

  it("has one list of provinces, which follows the country", async () => {
    const { registerForm, registerFormFields } =
      await createService().generateRegistrationFormAndFields(false);
    const [, , countries, provinces] = registerFormFields as DropdownFormField[];
    const { billingCountry, province } = registerForm.controls;
    province.setValue(provinces.options[1]);

    billingCountry.setValue(countries.options[1]);
    expect([provinces.options, province.value, province.valid]).toEqual([[], "", true]);
    billingCountry.setValue(countries.options[0]);
    expect(province.value.value).toBe("France métropolitaine");
  });

  it.each([
    [false, {}, true],
    [true, {}, false],
    [false, { oneTimeUser: false }, false],
  ])("asked for a password (%s) with %j does without one: %s", async (asked, user, expected) => {
    const { passwordForm } = await createService({ user }).generateRegistrationFormAndFields(asked);
    expect(passwordForm.valid).toBe(expected);
  });

  it("puts the server's reasons on their fields, and never fails without a word", async () => {
    const model = await createService().generateRegistrationFormAndFields(false);
    const general = showServerErrors(model, {
      "password.newPassword": ["short", "plain"],
      password: ["different"],
      "address.zip": ["foreign"],
      undefined: ["general"],
      null: ["other"],
    });
    const fields = [...model.passwordFormFields, ...model.registerFormFields];
    expect([...fields.flatMap(({ error }) => error ?? []), general]).toEqual([
      "short",
      "different",
      "foreign",
      "general",
    ]);
    expect(model.registerForm.hasError("backend", "zip")).toBe(true);

    expect(showServerErrors(model, { "address.street": ["no street"] })).toBe("no street");
    expect(showServerErrors(model, {})).toContain("ne répond pas");
  });
});
