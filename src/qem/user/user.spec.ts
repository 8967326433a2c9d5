import { beforeAll, describe, expect, it } from "vitest";
import { toObject } from "@/nuvel/core/values";
import { ServerErrorData, ServerException, ValidationServerError } from "../core/server-errors";
import { session } from "../core/session";
import type { AddressRecord, UserRecord } from "../records/account";
import { addFault, useShop } from "../testing/shop";
import { UserAddress } from "./address";
import { userAddressService } from "./address-service";
import { processesSaveFailure, processesSaveUserFailure, processLoginFailure } from "./failures";
import { userPreferencesService } from "./preferences-service";
import { User, UserPassword } from "./user";
import { userService } from "./user-service";

useShop();

/** What an operation calls back with; a failure rejects. */
function answerOf<T>(
  start: (onSuccess: (result: T) => void, onFailure: (reason: unknown) => void) => void,
): Promise<T> {
  return new Promise(start);
}

const login = () =>
  answerOf<User>((ok, fail) =>
    userService.login("marie.durand@example.org", "photos-de-marie", ok, fail),
  );

describe("a customer", () => {
  it("logs in and out", async () => {
    const wrong = answerOf((ok, fail) => userService.login("marie", "wrong", ok, fail));
    await expect(wrong).rejects.toEqual(["L’adresse e-mail ou le mot de passe est incorrect."]);

    const user = await login();
    expect(user.firstname).toBe("Marie");
    expect(session.isAuthenticated()).toBe(true);
    expect((await answerOf<User>((ok, fail) => userService.loadUser(ok, fail))).id).toBe(user.id);

    await answerOf<void>((ok, fail) => userService.logout(ok as () => void, fail));
    expect(session.isAuthenticated()).toBe(false);
  });

  it.each([
    ["before", () => [session.update(), login()]],
    ["during", () => [login(), session.update()]],
  ])("is logged in although the session was asked for %s the login", async (_, start) => {
    await addFault({ path: "qem/session/state", delay: 300 });
    await Promise.all(start());
    expect(session.isAuthenticated()).toBe(true);
    await answerOf<void>((ok, fail) => userService.logout(ok as () => void, fail));
    expect(session.isAuthenticated()).toBe(false);
  });

  it("is logged in and out although the session's state did not come", async () => {
    const loseState = () => addFault({ path: "qem/session/state", drop: "before" });
    await loseState();
    await login();
    expect(session.isAuthenticated()).toBe(true);
    await loseState();
    await answerOf<void>((ok, fail) => userService.logout(ok as () => void, fail));
    expect(session.isAuthenticated()).toBe(false);
  });

  it("registers, after the server's objections are met", async () => {
    const user = await login();
    await answerOf<void>((ok, fail) => userService.logout(ok as () => void, fail));
    user.id = "";
    user.password = new UserPassword("a new password", "another");
    const save = () => answerOf<User>((ok, fail) => userService.saveUser(user, ok, fail));
    await expect(save()).rejects.toEqual({
      email: ["Un compte existe déjà avec cette adresse e-mail."],
      "password.confirmPassword": ["Les deux mots de passe sont différents."],
    });
    user.email = user.plainEmail = "jean.durand@example.org";
    user.password = new UserPassword("a new password", "a new password");
    expect((await save()).email).toBe("jean.durand@example.org");
    expect(session.isAuthenticated()).toBe(true);
  });

  it("decides about tracking", async () => {
    await userPreferencesService.saveTrackingPreference(true);
    expect((await userPreferencesService.loadPreferences()).isAcceptTracking()).toBe(true);
  });
});

describe("the address book", () => {
  let home: UserAddress;
  beforeAll(async () => {
    await login();
    home = await answerOf((ok) => userAddressService.getUserBillingAddress(ok));
    await answerOf((ok) => userAddressService.loadAddresses(ok as () => void));
  });

  const save = (street: string, id = 0) =>
    answerOf<UserAddress>((ok, fail) => {
      const address = UserAddress.fromObject({ ...home.toObject(), id, street });
      userAddressService.saveUserAddress(address, ok, fail);
    });
  const streets = () => userAddressService.userAddresses.map((address) => address.getStreet());

  it("puts new addresses first and keeps the places of the others", async () => {
    for (const street of ["rue A", "rue B", "rue C"]) await save(street);
    expect(streets()).toEqual(["rue C", "rue B", "rue A"]);
    const id = userAddressService.userAddresses[1]!.id!;
    await save("rue D", id);
    expect(streets()).toEqual(["rue C", "rue D", "rue A"]);
    expect(await answerOf((ok) => userAddressService.deleteUserAddress(id, ok))).toBe(id);
    expect(streets()).toEqual(["rue C", "rue A"]);
    expect(Object.values(userAddressService.userAddressesIndex).toSorted()).toEqual([0, 1]);
    await expect(save("")).rejects.toEqual({ street: "Veuillez indiquer votre rue." });
  });

  it("is closed to the next customer", async () => {
    await answerOf<void>((ok, fail) => userService.logout(ok as () => void, fail));
    expect(userAddressService.userAddresses).toEqual([]);
    expect(userAddressService.addressesLoaded).toBe(false);
  });

  it("knows the countries and salutations that forms offer", async () => {
    const countries = await answerOf<{ getTitle(): string }[]>((ok, fail) =>
      userAddressService.loadCountries(ok, fail),
    );
    expect(countries.map((country) => country.getTitle())).toContain("France");
    expect(await answerOf((ok) => userAddressService.loadSalutations(ok))).not.toHaveLength(0);
  });
});

describe("a failure of the account forms", () => {
  const errors = [
    { field: "zip", message: "first" },
    { field: "zip", message: "second" },
  ];
  const fields = errors.map(({ field, message }) => ({ field, defaultMessage: message }));
  const data = (metaData = {}) => ServerErrorData.fromObject({ message: "No", metaData });
  const answer = (body: unknown) => ({ responseText: JSON.stringify(body) });

  it.each([
    [
      "of fields",
      new ValidationServerError(data({ validationErrors: errors })),
      { zip: "second" },
      { zip: ["first", "second"] },
      ["first", "second"],
    ],
    [
      "of fields in the older form",
      answer({ objectErrorList: fields }),
      { zip: "second" },
      { zip: ["first", "second"] },
      ["first", "second"],
    ],
    ["of the whole", new ServerException(data()), "No", "No", ["No"]],
    [
      "without a word",
      new ServerException(new ServerErrorData()),
      {},
      {},
      ["???qem.user.loginFailure.unknownServerError???"],
    ],
    ["without a reason", answer({}), {}, {}, ["Login failed"]],
    ["without objections", answer({ objectErrorList: [] }), {}, {}, []],
    [
      "that can't be read",
      { responseText: "<h1>" },
      {},
      {},
      ["???qem.user.loginFailure.unknownServerError???"],
    ],
  ])("%s becomes messages", (_, failure, ofAddress, ofUser, ofLogin) => {
    expect(processesSaveFailure(failure)).toEqual(ofAddress);
    expect(processesSaveUserFailure(failure)).toEqual(ofUser);
    expect(processLoginFailure(failure)).toEqual(ofLogin);
  });
});

it("has an empty address where the server has none", async () => {
  const record = toObject(await login()) as UserRecord;
  const { address } = User.fromObject({ ...record, address: null as unknown as AddressRecord });
  expect(address.toObject()).toMatchObject({ id: null, country: { id: "" }, street: "" });
});

it("reads missing names as empty and sends no outside name", async () => {
  const user = await login();
  const record = toObject(user) as UserRecord;
  const read = User.fromObject({
    ...record,
    salutation: null as unknown as string,
    externalUserHandleId: "17",
  });
  expect(read.salutation).toBe("");
  expect(read.getExternalUserHandleId()).toBe("17");
  expect(user.getExternalUserHandleId()).toBeNull();
  expect(toObject(read)).toEqual({ ...record, salutation: "" });
});
