import { expect, it } from "vitest";
import { stub } from "../testing/stub";
import { openInEditor } from "./openInEditor";

it.each([
  ["tells it from where the design comes", async () => true, true],
  ["tells the next design nothing when it doesn't open", async () => false, false],
  [
    "tells the next design nothing after a failure",
    () => Promise.reject(new Error("Offline")),
    false,
  ],
])("on the way to the editor %s", async (_, navigate, expected) => {
  const composer = {
    originPhotobookWizard: false,
    originThemeWizard: false,
    originGridPageLayoutEditor: false,
    setProductChanged() {},
  };
  const services = {
    composer,
    cartItems: { setCartItem: <Item>(item: Item) => item },
    router: { navigate },
  };
  const item = stub<qem.cart.CompositionCartItem>({ getId: () => 7 });
  await openInEditor(services, item, "originThemeWizard").catch(() => undefined);
  expect(composer.originThemeWizard).toBe(expected);
});
