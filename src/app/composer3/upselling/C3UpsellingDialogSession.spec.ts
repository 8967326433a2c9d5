import { describe, expect, it } from "vitest";
import { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import type { DialogOptions } from "../../services/dialog/DialogService";
import { useShop } from "../../testing/application";
import { C3UpsellingDialogSession, type UpsellingEvent } from "./C3UpsellingDialogSession";

const [CANVAS, MUG] = [1001, 1005];

useShop();

/** Runs an upselling, whose dialog closes as soon as it has opened. */
async function upsell(productId: number, id = 0) {
  const product = qem.portfolio.portfolio.getProductWithFallbackToGroupIdAndOptions(
    productId,
    null,
    {},
  );
  const item = new CompositionCartItem(0, product);
  await item.getProject();
  item.setId(id);
  let session: C3UpsellingDialogSession | undefined;
  const events: UpsellingEvent[] = [];
  const result = await C3UpsellingDialogSession.upsell(item, () => {}, {
    openWithPromise: async <Result>({ data }: DialogOptions) => {
      ({ upsellingSession: session } = data as { upsellingSession: C3UpsellingDialogSession });
      session.subscribeToUpsellingEvents((event) => events.push(event));
      return undefined as Result;
    },
  });
  return { item, result, session, events };
}

describe("upselling", () => {
  it.each([
    ["a product with nothing better", MUG, 0],
    ["an item of the cart", CANVAS, 7],
  ])("passes %s without a dialog", async (_, productId, id) => {
    const { item, result, session } = await upsell(productId, id);
    expect(result).toBe(item);
    expect(session).toBeUndefined();
  });

  it("is cancelled by going back from the first option", async () => {
    const { session, events } = await upsell(CANVAS);
    session!.undo();
    expect(events.map(({ cancelled }) => cancelled)).toEqual([false, true]);
  });

  it("takes one step for a double tap", async () => {
    const { session, events } = await upsell(CANVAS);
    await Promise.all([session!.nextStep(), session!.nextStep()]);
    expect(events).toHaveLength(2);
  });
});
