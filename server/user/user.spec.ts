import { beforeEach, describe, expect, it } from "vitest";
import { paths } from "../../src/qem/core/paths";
import type { AddressRecord, UserRecord } from "../../src/qem/records/account";
import { sampleCustomer } from "../shop/sampleCustomer";
import { Client } from "../testing/Client";
import { startShop } from "../testing/startShop";

const shop = startShop();
let client: Client;
beforeEach(async () => {
  client = await Client.open(shop.url);
});

const address = { lastName: "Petit", street: "3 rue Haute", zip: "44000", city: "Nantes" };
const user = (email: string, password = "") => ({
  email,
  address,
  password: { newPassword: password, confirmPassword: password },
});
const register = (email: string, password?: string) =>
  client.post<UserRecord>("qem/user/current", user(email, password));

describe("an account", () => {
  it("is made, used after a restart, and left", async () => {
    const { id } = await client.readState();
    const made = await register("anne@example.org", "un mot de passe");
    expect(made).toMatchObject({ oneOrderUser: false, password: null, salutation: "" });
    await client.post("qem/user/logout");
    await shop.restart();

    const login = { login: "Anne@example.org", password: "un mot de passe" };
    expect(await client.post("qem/user/login", login)).toEqual(made);
    expect(await client.readState()).toMatchObject({ id, authenticated: true });
    await client.post("qem/user/logout");
    expect((await client.refusal("GET", "qem/user/current")).status).toBe(401);
  });

  it("is closed to the cookie from before the login", async () => {
    const visit = await fetch(`${shop.url}qem/session/state`);
    const cookie = visit.headers.getSetCookie()[0]!.split(";")[0]!;
    const { csrfToken } = (await visit.json()) as { csrfToken: string };
    const login = await fetch(`${shop.url}qem/user/login`, {
      method: "POST",
      headers: { cookie, "x-csrf-token": csrfToken, "content-type": "application/json" },
      body: JSON.stringify({ login: sampleCustomer.email, password: sampleCustomer.password }),
    });
    expect(login.status).toBe(200);
    const straggler = await fetch(`${shop.url}qem/user/current`, { headers: { cookie } });
    expect([straggler.status, straggler.headers.getSetCookie()]).toEqual([401, []]);
  });

  it("ends its other logins when it gets a new password", async () => {
    await register("luc@example.org", "un mot de passe");
    const other = await Client.open(shop.url);
    await other.post("qem/user/login", { login: "luc@example.org", password: "un mot de passe" });
    await register("luc@example.org", "un autre mot de passe");
    const states = [await client.readState(), await other.readState()];
    expect(states.map(({ authenticated }) => authenticated)).toEqual([true, false]);
  });

  it("needs no street before there is an order", async () => {
    await client.post("qem/user/current", {
      ...user("b@example.org"),
      address: { lastName: "Petit" },
    });
    const { metaData } = await client.refusal("POST", paths.checkout.startOrder, {});
    expect(metaData?.validationErrors?.map(({ field }) => field)).toEqual([
      "street",
      "zip",
      "city",
    ]);
  });

  it("without a password serves one order", async () => {
    await register("invite@example.org");
    expect(await client.readState()).toMatchObject({ authenticated: true, oneOrderUser: true });
    const login = { login: "invite@example.org", password: "" };
    expect((await client.refusal("POST", "qem/user/login", login)).status).toBe(401);
  });

  it.each([
    ["password.newPassword", user("a@example.org", "court")],
    [
      "password.confirmPassword",
      { ...user("a@example.org"), password: { newPassword: "assez long", confirmPassword: "" } },
    ],
    ["email", user("nobody")],
    ["email", user(sampleCustomer.email.toUpperCase(), "assez long")],
    ["address.zip", { ...user("a@example.org"), address: { ...address, zip: "4400" } }],
  ])("is refused for its %s", async (field, record) => {
    const { type, metaData } = await client.refusal("POST", "qem/user/current", record);
    expect(type).toBe("VALIDATION");
    expect(metaData?.validationErrors?.map((error) => error.field)).toEqual([field]);
  });
});

describe("addresses", () => {
  const get = (kind: string) => client.get<AddressRecord>(`qem/user/${kind}Address`);

  it("are one until orders go elsewhere", async () => {
    await register("luc@example.org");
    const billing = await get("billing");
    expect(await get("shipping")).toEqual(billing);

    // The form starts with the billing address, whose id it sends back.
    const other = { ...billing, street: "8 quai Bas" };
    const saved = await client.post<AddressRecord>("/qem/user/saveAddress", other);
    expect(saved.id).not.toBe(billing.id);
    expect([await get("billing"), await get("shipping")]).toEqual([billing, saved]);
    expect(await client.get("/qem/user/addresses")).toEqual([saved]);

    await client.delete(`/qem/user/deleteAddress/${saved.id}`);
    expect(await get("shipping")).toEqual(billing);
    const again = await client.refusal("DELETE", `/qem/user/deleteAddress/${saved.id}`);
    expect(again.status).toBe(404);
  });

  it("are refused with bare field names, and checked against the shipping method", async () => {
    await register("eva@example.org");
    const { metaData } = await client.refusal("POST", "/qem/user/saveAddress", {});
    expect(metaData?.validationErrors?.map(({ field }) => field)).toContain("zip");

    const belgian = { ...address, zip: "1000", country: { id: "BE" } };
    await client.post("/qem/user/saveAddress", belgian);
    const check = "qem/user/validateCountryUsage?shippingId=";
    await client.get(`${check}1`);
    expect((await client.refusal("GET", `${check}2`)).message).toContain("Belgique");
  });
});
