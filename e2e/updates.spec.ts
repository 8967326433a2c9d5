import { getCalls, openInContainer } from "./container";
import { phone } from "./phone";
import { expect, test } from "./test";

test.use(phone);

test("a version that the server has switched off can only be quit", async ({ page }) => {
  await page.route("**/qem/client/check*", (route) =>
    route.fulfill({ json: { status: "DISABLED", message: "Cette version a été retirée." } }),
  );
  await openInContainer(page, "phone");
  await expect(page.getByRole("button", { name: "Télécharger" })).toBeVisible();
  await page.evaluate(() => qem.onClientDisabled().trigger(491));

  const notice = page.getByRole("dialog", { name: "Mise à jour" });
  await expect(notice).toContainText("Cette version a été retirée.");
  await page.keyboard.press("Escape");
  await page.touchscreen.tap(5, 5);
  await expect(notice.getByRole("button")).toHaveText(["Quitter l’application"]);
  await page.evaluate(() => document.dispatchEvent(new Event("backbutton")));
  expect(await getCalls(page)).toContainEqual(["quit", false]);
});
