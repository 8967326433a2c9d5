import { findBuriedControls } from "./accessibility";
import { expect, test } from "./designer";
import { OlderEditor } from "./olderEditor";
import { PrintsScreen } from "./printsScreen";

// A window of 1280 by 1024 pixels at 400 %. Some browsers then pass for a phone.
const browsers = {
  "a desktop": "Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/126.0 Safari/537.36",
  "a browser that passes for a phone": "Mozilla/5.0 (X11; Linux x86_64; rv:140.0) Firefox/140.0",
};

for (const [name, userAgent] of Object.entries(browsers)) {
  test.describe(`at 400 % on ${name}`, () => {
    test.use({ userAgent, viewport: { width: 320, height: 256 } });

    test("every button of the editors, the prints and the cart can be pressed", async ({
      page,
      customer,
      designer,
    }) => {
      await customer.enter();
      await designer.open(1005);
      await designer.addPhotos(1);
      await expect.poll(() => findBuriedControls(page)).toEqual([]);
      await designer.order();
      await expect(customer.cartRows).toHaveCount(1);
      await expect.poll(() => findBuriedControls(page)).toEqual([]);

      await new PrintsScreen(customer).open("prints");
      await expect.poll(() => findBuriedControls(page)).toEqual([]);
      await new OlderEditor(customer).open(1006);
      await expect.poll(() => findBuriedControls(page)).toEqual([]);
    });
  });
}
