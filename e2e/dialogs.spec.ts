import { openInContainer } from "./container";
import { phone } from "./phone";
import { changePreferences, expect, test } from "./test";

test("an error is told above whatever is open, and reported if the customer agrees", async ({
  page,
  expectedErrors,
}) => {
  expectedErrors.push(/Broken/);
  await changePreferences(page, { crashReporter: { enabled: true } });
  await page.goto("/");
  const account = page.getByRole("button", { name: "Compte et aide" });
  await account.click();
  await page.getByRole("button", { name: "À propos" }).click();
  const about = page.getByRole("dialog", { name: "À propos de l’application" });
  await expect(about).toBeVisible();
  await page.evaluate(() => {
    setTimeout(() => {
      throw new Error("Broken");
    }, 0);
  });

  const notice = page.getByRole("alertdialog", { name: "Un problème est survenu" });
  await notice.getByRole("button", { name: "Voir le contenu du rapport" }).click();
  const details = page.getByRole("dialog", { name: "Contenu du rapport" });
  await expect(details.getByRole("textbox")).toHaveValue(/Broken/);
  await page.keyboard.press("Escape");
  await expect(details).toBeHidden();
  await page.keyboard.press("Escape");
  await notice.getByRole("checkbox", { name: "Envoyer le rapport d’erreur" }).check();
  const report = page.waitForRequest(
    (request) => request.method() === "POST" && !!request.postData()?.includes("Broken"),
  );
  await notice.getByRole("button", { name: "Fermer" }).click();
  expect((await (await report).response())?.ok()).toBe(true);

  await expect(notice).toBeHidden();
  await page.keyboard.press("Escape");
  await expect(about).toBeHidden();
  await expect(account).toBeFocused();
});

test("the shop waits for the connection", async ({ page, context }) => {
  await page.goto("/");
  await expect(page.locator("start-page")).toBeVisible();
  await context.setOffline(true);
  const notice = page.getByRole("alertdialog", { name: "Pas de connexion" });
  await expect(notice).toContainText("En attente de la connexion…");
  await page.keyboard.press("Escape");
  await expect(notice).toBeVisible();
  await context.setOffline(false);
  await expect(notice).toBeHidden();
});

test.describe("in the phone container", () => {
  test.use(phone);

  test("the first offline data come before the shop, later ones when they are wanted", async ({
    page,
  }) => {
    const press = (name: string) => page.getByRole("button", { name, exact: true }).tap();
    const hold = () => page.evaluate(() => window.standInDevice.controls.hold("update"));
    const release = () => page.evaluate(() => window.standInDevice.controls.release("update"));
    const goBack = () => page.evaluate(() => document.dispatchEvent(new Event("backbutton")));
    const progress = page.getByRole("progressbar");

    const { publishChange } = await openInContainer(page, "phone");
    await hold();
    await press("Télécharger");
    await expect(progress).toHaveAttribute("aria-valuenow", "50");
    await press("Mettre en pause");
    await goBack();
    // Published before the server has answered, the change would make this download an outdated one.
    await Promise.all([page.waitForResponse(/kelo\/download\//), press("Reprendre")]);
    await expect(progress).toBeVisible();
    await expect(progress).toHaveAttribute("aria-valuenow", "50");
    await publishChange();
    await release();
    await expect(page.locator("start-page")).toBeVisible();

    // The start page looks for newer data by itself.
    const offer = page.getByRole("dialog", { name: "Mise à jour disponible" });
    await offer.locator(".btn.quiet").tap();
    await expect(offer).toBeHidden();
    await hold();
    await page.locator("navigation-logo").getByRole("button", { name: "Menu" }).tap();
    await press("Une mise à jour est disponible");
    await press("Télécharger");
    await goBack();
    await expect(progress).toBeVisible();
    await release();
    await expect(page.getByText("La mise à jour est terminée.")).toBeVisible();
    await press("Fermer");
    await expect(page.getByRole("dialog")).toBeHidden();
  });
});
