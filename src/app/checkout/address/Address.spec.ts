import { expect, it } from "vitest";
import { createApp, useShop } from "../../testing/application";
import { stub } from "../../testing/stub";
import type { UserService } from "../../user/UserService";
import type { CheckoutService } from "../CheckoutService";
import { Address } from "./Address";

useShop();

const home = { id: 1, city: "Rennes", country: { id: "FR" } };

/** Each customer has the same address at first. */
async function open(checkout: CheckoutService, session = { isOpen: true }): Promise<Address> {
  const users = stub<UserService>({
    getBillingFields: () => [],
    getShippingFields: () => [],
    getSalutations: async () => [],
    getCountries: async () => [[], []] as const,
    getProvincesByCountryId: () => [],
    getSessionStatus: () => session.isOpen,
  });
  const page = new Address(
    stub({}),
    $("<div>"),
    checkout,
    users,
    stub({ waitDeviceOnline: async () => true as const }),
    stub({ navigateByUrl: async () => true }),
    createApp(),
  );
  await expect.poll(() => page.billingAddress?.city).toBeDefined();
  return page;
}

it("has what was typed when the customer comes back, but not for the next one", async () => {
  const checkout = stub<CheckoutService>({
    isShippingShop: () => false,
    getAddress: async () => qem.user.UserAddress.fromObject(structuredClone(home) as never),
    addressesAreEqual: () => true,
  });
  const first = await open(checkout);
  first.billingAddress!.city = "Lyon";
  first.$onDestroy();
  const session = { isOpen: true };
  const second = await open(checkout, session);
  expect(second.billingAddress?.city).toBe("Lyon");

  // As a logout does: the service forgets the customer, and then the page goes.
  checkout.enteredAddresses = undefined;
  session.isOpen = false;
  second.$onDestroy();
  expect((await open(checkout)).billingAddress?.city).toBe("Rennes");
});

it("has what the account has once the addresses were saved", async () => {
  let stored = structuredClone(home);
  const checkout = stub<CheckoutService>({
    isShippingShop: () => false,
    getAddress: async () => qem.user.UserAddress.fromObject(structuredClone(stored) as never),
    addressesAreEqual: () => true,
    saveAddress: async (address) => {
      stored = { ...stored, city: address.city };
      return address;
    },
    removeDeviatingShipping: async () => stub({}),
    checkCountries: async () => {},
  });
  const page = await open(checkout);
  page.billingAddress!.city = "Lyon";
  await page.checkoutContinue();
  page.$onDestroy();
  expect(stored.city).toBe("Lyon");
  // The customer takes it back in their account.
  stored = structuredClone(home);
  expect((await open(checkout)).billingAddress?.city).toBe("Rennes");
});
