import fc from "fast-check";
import { beforeAll, expect, inject, it, vi } from "vitest";
import "@/locales/fr";
import { useShop } from "../testing/application";
import type { Failure } from "../testing/PlayedShop";
import "../utils/promiseDone";
import { CARD, INVOICE, TRANSFER } from "./testing/PlayedCheckout";
import {
  type BankVisit,
  changes,
  type Order,
  PlayedCustomer,
  type World,
} from "./testing/PlayedCustomer";

useShop();
beforeAll(() => prepare());

async function prepare(): Promise<void> {
  Object.assign(nuvel, { messages: nuvel.localizedMessages["fr"] });
  // They load when they are first asked for, and nobody here waits so long.
  await Promise.all([import("../cart/upload/dialogs"), import("../user/dialogs")]);
  for (const kind of ["log", "warn", "error"] as const) vi.spyOn(console, kind).mockReturnValue();
}

const acts = [
  "add",
  "addCopy",
  "edit",
  "remove",
  "reload",
  "changePerson",
  "receiveMessages",
  "enterCoupon",
  ...changes,
] as const;

type Step = (typeof acts)[number] | Order;

/** What is wrong in the end, once all has been answered and everybody has ordered something new. */
async function play(world: World, steps: readonly Step[]): Promise<readonly string[]> {
  const customer = new PlayedCustomer(world);
  try {
    await customer.load();
    for (const step of steps) {
      await (typeof step === "string" ? customer[step]() : customer.order(step));
      await customer.settled();
    }
    await customer.finish();
    return customer.check();
  } finally {
    customer.end();
  }
}

const visits: readonly BankVisit[] = [
  { money: "taken", end: "closed" },
  { money: "takenLate", end: "success" },
  { money: "takenLate", end: "closed" },
  { money: "none", end: "failure" },
  { money: "none", end: "closed" },
  { money: "none", end: "success" },
  { money: "taken", end: "closed", meanwhile: "lostSession" },
  { money: "taken", end: "success", meanwhile: "otherLogin" },
];

const ways: readonly Failure["how"][] = ["lostBefore", "lostAfter", "502", "504"];
const failures: readonly Failure[] = [
  ...["startOrder", "finishOrder", "orderState", "paymentUrl", "cartOrdered"].flatMap((path) =>
    ways.map((how) => ({ path: `qem/checkout/${path}`, how })),
  ),
  ...ways.map((how) => ({ path: "qem/cart/item", how })),
  ...["cart/item", "checkout/startOrder", "checkout/finishOrder", "checkout/paymentUrl"].map(
    (path) => ({ path: `qem/${path}`, how: "lostSession" as const }),
  ),
  { path: "qem/checkout/startOrder", how: "refused" },
  { path: "qem/checkout/finishOrder", how: "refused" },
  { path: "qem/user/orderHistoryDetails", how: "lostBefore" },
];

const worlds: readonly World[] = [
  { placesPaidOrders: true, namesAllPaymentPages: false, isPartner: false },
  { placesPaidOrders: false, namesAllPaymentPages: true, isPartner: false },
  { placesPaidOrders: true, namesAllPaymentPages: false, isPartner: true },
  { placesPaidOrders: true, namesAllPaymentPages: false, isPartner: false, hasGuests: true },
  { placesPaidOrders: true, namesAllPaymentPages: false, isPartner: false, isKeyless: true },
  {
    placesPaidOrders: false,
    namesAllPaymentPages: true,
    isPartner: false,
    isKeyless: true,
    isTrusting: true,
  },
];

it("every short story of an order ends well", async () => {
  const troubled: readonly Order[] = [
    ...[INVOICE, CARD, TRANSFER].map((payment) => ({ payment })),
    ...visits.map((bank) => ({ payment: CARD, bank })),
    ...changes.map((change) => ({ payment: CARD, change })),
    ...failures
      .filter(({ how }) => ["lostAfter", "refused", "lostSession"].includes(how))
      .map((failure) => ({ payment: CARD, failures: [failure] })),
  ];
  for (const world of worlds) {
    for (const order of troubled) {
      for (const act of acts) {
        const steps: readonly Step[] = ["add", order, act, act];
        expect({ world, steps, faults: await play(world, steps) }).toMatchObject({ faults: [] });
      }
    }
  }
}, 600_000);

it("every long story ends well, too", async () => {
  const order: fc.Arbitrary<Order> = fc.record(
    {
      payment: fc.constantFrom(INVOICE, CARD, TRANSFER),
      bank: fc.constantFrom(...visits),
      failures: fc.array(fc.constantFrom(...failures), { minLength: 1, maxLength: 3 }),
      isPatient: fc.boolean(),
      change: fc.constantFrom(...changes),
    },
    { requiredKeys: ["payment"] },
  );
  const step = fc.oneof(fc.constantFrom(...acts), order);
  const property = fc.asyncProperty(
    fc.constantFrom(...worlds),
    fc.array(step, { minLength: 2, maxLength: 10 }),
    async (world, steps) => {
      expect(await play(world, ["add", ...steps])).toEqual([]);
    },
  );
  await fc.assert(property, inject("histories"));
});
