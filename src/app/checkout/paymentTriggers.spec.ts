import { describe, expect, it } from "vitest";
import { createApp } from "../testing/application";
import { getPaymentTriggers } from "./paymentTriggers";

const own = "https://shop.example/checkout/";

describe("the page on which a payment ends", () => {
  it.each([
    [{}, `${own}paymentFormbasedSuccessPopup.html?id=1`, "success"],
    [{}, `${own}qvPaymentFormbasedFailurePopup.do`, "failure"],
    [{}, `${own}payment?order=1`, undefined],
    [
      { successTriggerUrl: "https://bank.example/ok?a", successTrigger: ".*" },
      "https://bank.example/ok?a=1",
      "success",
    ],
    [
      { successTriggerUrl: "https://bank.example/ok?a", successTrigger: ".*" },
      "https://bank.example/oa",
      undefined,
    ],
    [{ failureTrigger: ".*/(no|ko)" }, "https://bank.example/ko", "failure"],
  ])("with %j, %s means %s", (payment, url, expected) => {
    Object.assign(qem, { baseUrl: "https://shop.example/" });
    const triggers = getPaymentTriggers(createApp({ branding: { payment } }));
    const outcomes = ["success", "failure"] as const;
    const outcome = outcomes.find((each) =>
      new RegExp(`^(${triggers[`${each}Trigger`]})$`).test(url),
    );
    expect(outcome).toBe(expected);
  });
});
