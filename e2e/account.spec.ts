import type { Page } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
import { Customer, expect, test } from "./customer";
import { loseAnswerToForm } from "./faults";
import { phone } from "./phone";

/** The sample shop asks for no address before there is an order. */
async function fillRegistration({ page, account }: Customer, zip?: string): Promise<void> {
  const values = {
    Prénom: "Léa",
    Nom: "Peeters",
    ...(zip && { "Numéro et rue": "8 rue Haute", "Code postal": zip, Ville: "Bruxelles" }),
    "Adresse e-mail": account.email,
    "Nouveau mot de passe": account.password,
    "Confirmation du mot de passe": account.password,
  };
  const form = page.locator("registration-form");
  for (const [label, value] of Object.entries(values)) {
    await form.getByLabel(new RegExp(`^${label}`)).fill(value);
  }
}

const loadUser = async (page: Page) => (await page.request.get("/qem/user/current")).json();

test("a customer registers, saves the same record again, and leaves nothing behind", async ({
  page,
  customer,
}) => {
  await customer.enter("long-forms");
  await customer.goTo("/user/registration");
  await fillRegistration(customer, "1000");
  await customer.press("Continuer");
  await expect(page.getByLabel("Civilité")).toBeFocused();
  await page.getByLabel("Civilité").selectOption("Madame");
  await customer.press("Continuer");
  await expect(page.getByText("n’est pas un code postal pour ce pays")).toBeVisible();
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await page.getByLabel("Pays").selectOption("Belgique");
  await page.getByRole("checkbox").check();
  await customer.press("Continuer");
  await expect(page.locator("start-page")).toBeVisible();
  const user = await loadUser(page);
  expect(user).toMatchObject({
    acceptNewsletter: true,
    address: { country: { id: "BE" }, province: "" },
  });

  await page.reload();
  await customer.goTo("/user/myAccount");
  await expect(page.getByRole("main")).toContainText("Madame Léa Peeters");
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await page.route("**/user/preferences", (route) => route.abort(), { times: 1 });
  await page.getByRole("checkbox").click();
  await expect(page.getByRole("alert")).toContainText("n’a pas pu être enregistré");
  await expect(page.getByRole("checkbox")).not.toBeChecked();

  await customer.press("Modifier mes coordonnées");
  await expect(page.getByLabel("Adresse e-mail")).not.toBeEditable();
  await expect(page.getByLabel("Civilité").locator(":checked")).toHaveText("Madame");
  await customer.press("Enregistrer");
  await expect(page.locator("start-page")).toBeVisible();
  expect(await loadUser(page)).toEqual(user);

  await customer.goTo("/user/myAccount");
  await expect(page.getByRole("main")).toContainText("Peeters");
  await customer.press("Compte et aide");
  await customer.press("Se déconnecter");
  await expect(page.getByRole("main")).not.toContainText("Peeters");
  await customer.goTo("/user/myAccount");
  await page.getByRole("checkbox").click();
  await expect(customer.dialog.locator("login-form")).toBeVisible();
  await customer.answer("Fermer");
  await expect(page.getByRole("dialog")).toBeHidden();
  await customer.goTo("/user/registration");
  await expect(page.getByLabel("Prénom")).toHaveValue("");
  await expect(page.getByLabel("Adresse e-mail")).toBeEditable();
});

test("an order survives a lost answer, and Back leads to the cart", async ({ page, customer }) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.press("Commander");
  await customer.press("Continuer");
  await fillRegistration(customer);
  await page.route("**/user/current*", loseAnswerToForm, { times: 1 });
  await customer.press("Continuer");
  await expect(page.getByRole("alert")).toContainText("Vérifiez votre connexion");
  await customer.press("Continuer");
  await expect(customer.heading).toHaveText("Mode de livraison");
  await page.goBack();
  await expect(customer.heading).toHaveText("Panier");
});

test("who orders without a password keeps the typed address when the session has run out", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.press("Commander");
  await customer.press("Continuer");
  await page.getByLabel("Prénom").fill("Léa");
  await page.getByLabel(/^Nom/).fill("Peeters");
  await page.getByLabel("Adresse e-mail").fill(customer.account.email);
  await customer.press("Continuer");
  await customer.choose("Livraison à domicile");
  await customer.choose("Facture");
  await page.getByLabel("Numéro et rue").fill("1 quai des Brumes");
  await page.getByLabel("Code postal").fill("29200");
  await page.getByLabel("Ville").fill("Brest");
  await page.context().clearCookies();
  await customer.press("Continuer");
  await customer.answer("Continuer");
  await fillRegistration(customer);
  await customer.answer("Continuer");
  await expect(page.locator("address-summary").first()).toContainText("Brest");
});

test("changes go into the account that is shown, even after its session has run out", async ({
  page,
  customer,
}) => {
  await page.goto("/#/user/login");
  await customer.logIn();
  await customer.goTo("/user/registration");
  const other = new Customer(page);
  const saveLate = async (city: string) => {
    await page.getByLabel("Ville").fill(city);
    await page.context().clearCookies();
    await customer.press("Enregistrer");
    await other.logIn();
  };
  await saveLate("Nantes");
  await expect(page.getByRole("alert")).toContainText("les coordonnées de votre compte");
  await expect(page.getByLabel("Ville")).toHaveValue(other.account.city);
  await saveLate("Lyon");
  await expect(page.locator("start-page")).toBeVisible();
  expect(await loadUser(page)).toMatchObject({
    email: other.account.email,
    address: { city: "Lyon" },
  });
});

test("an account is neither overwritten by another's form nor by a new one's", async ({
  page,
  customer,
}) => {
  await page.goto("/#/user/registration");
  await fillRegistration(customer);
  const other = new Customer(await page.context().newPage());
  await other.enter();
  await other.goTo("/user/login");
  await other.logIn();
  await customer.press("Continuer");
  await expect(page.getByRole("alert")).toContainText("Un autre compte");

  await other.goTo("/user/registration");
  await other.page.getByLabel("Ville").fill("Lyon");
  await customer.goTo("/shop");
  await customer.logOut();
  await customer.goTo("/user/login");
  await customer.logIn();
  await other.press("Enregistrer");
  await expect(other.page.getByRole("alertdialog")).toContainText("Un autre compte");
  expect(await loadUser(page)).toMatchObject({
    email: customer.account.email,
    address: { city: customer.account.city },
  });
});

test("who loses the session just after the login can log in again", async ({ page, customer }) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.press("Commander");
  await page.route(
    "**/user/login?*",
    async (route) => {
      const answer = await route.fetch();
      // Before the page goes on, and without the answer's own.
      await page.context().clearCookies();
      const { "set-cookie": _, ...headers } = answer.headers();
      await route.fulfill({ response: answer, headers });
    },
    { times: 1 },
  );
  await customer.openAccount();
  await page.getByLabel("Adresse e-mail").fill(customer.account.email);
  await page.getByLabel("Mot de passe").fill(customer.account.password);
  await customer.press("Me connecter");
  await expect(page.getByRole("alert")).toContainText("n’a pas tenu");
  await customer.press("Me connecter");
  await expect(customer.heading).toHaveText("Mode de livraison");
});

test("a wrong password is refused in words that run nothing, and a new one can be asked for", async ({
  page,
  customer,
}) => {
  const message = `Refusé<img src="x" onerror="document.title = 'run'">`;
  await page.route("**/user/login?*", (route) =>
    route.fulfill({ status: 401, json: { error: { message } } }),
  );
  await page.goto("/#/user/login");
  await expect(page.getByLabel("Adresse e-mail")).toBeFocused();
  await page.keyboard.type(" lea@example.org ");
  await page.keyboard.press("Tab");
  await page.keyboard.type("oublié");
  await page.keyboard.press("Enter");
  await expect(page.getByRole("alert")).toHaveText("Refusé");
  await expect(page.locator("[onerror]")).toHaveCount(0);

  await customer.press(/^Mot de passe oublié/);
  const field = page.getByRole("dialog").getByLabel("Adresse e-mail");
  await expect(field).toHaveValue("lea@example.org");
  await field.press("Enter");
  await customer.expectNotice("Si un compte existe pour lea@example.org");
  await expect(page.getByRole("dialog")).toBeHidden();
});

test("a screen that needs a customer asks for one in dialogs", async ({ page, customer }) => {
  const ask = () =>
    page.evaluate(() => {
      const services = angular.element(document.documentElement).injector();
      return services.get<{ askUserToLogin(): Promise<boolean> }>("UserService").askUserToLogin();
    });
  await customer.enter();

  const declined = ask();
  await customer.press("Continuer");
  await customer.press("Retour");
  expect(await declined).toBe(false);
  // Its form could still be filled in while it fades.
  await expect(page.getByRole("dialog")).toBeHidden();

  const registered = ask();
  await customer.press("Continuer");
  await fillRegistration(customer);
  await customer.press("Continuer");
  expect(await registered).toBe(true);
  expect(await ask()).toBe(true);
});

test.describe("on a phone", () => {
  test.use(phone);

  test("a customer registers on the retailer's own page, and logs in", async ({
    page,
    customer,
  }) => {
    await customer.enter("embedded-registration");
    await customer.goTo("/user/login");
    const register = () =>
      page.getByRole("main").getByRole("button", { name: "Continuer" }).click();
    await customer.endPopup(await customer.popupOf(register), "Abandonner");

    const form = await customer.popupOf(register);
    await form.getByLabel("Adresse e-mail").fill(customer.account.email);
    await form.getByLabel("Mot de passe").fill(customer.account.password);
    await customer.endPopup(form, "Créer mon compte");
    await customer.expectNotice("Votre compte est créé");

    await page.getByLabel("Adresse e-mail").fill(customer.account.email);
    await page.getByLabel("Mot de passe").fill(customer.account.password);
    await customer.press("Me connecter");
    await expect(page.locator("start-page")).toBeVisible();
  });
});
