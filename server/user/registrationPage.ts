/*
 * Offers a form that registers a customer under the visitor's e-mail address and password, with
 * the sample customer's name and address. Success and giving up both lead to the same closing
 * page, and only the query of its URL tells them apart.
 */
import { html, redirect } from "../http/Answer";
import { Failure } from "../http/Failure";
import { escapeHtml, page } from "../http/pages";
import type { Router } from "../http/Router";
import { sampleCustomer } from "../shop/sampleCustomer";
import type { Users } from "./Users";

const REGISTRATION = "external/registration";

const form = (notice: string) =>
  html(
    page(
      "Créer un compte",
      `<p>${escapeHtml(notice)}</p>
<form method="post">
<label>Adresse e-mail <input name="email" type="email" autocomplete="email" required></label>
<label>Mot de passe <input name="password" type="password" autocomplete="new-password" minlength="8" required></label>
<button>Créer mon compte</button>
<a class="button quiet" href="/${REGISTRATION}/end?abandoned=1">Abandonner</a></form>`,
    ),
  );

/** A retailer's own registration, as the application sees it: it ends on a URL that names the outcome. */
export function addRegistrationPage(router: Router, users: Users): void {
  router.get(REGISTRATION, () => form("Page d’essai : le compte reçoit une adresse d’exemple."));

  router.post(REGISTRATION, async (call) => {
    const given = await call.form();
    const password = given.get("password");
    try {
      // The form asks for the password once, so it serves as its own confirmation.
      await users.save(null, {
        email: given.get("email"),
        firstname: sampleCustomer.firstName,
        lastname: sampleCustomer.lastName,
        address: sampleCustomer,
        password: { newPassword: password, confirmPassword: password },
      });
    } catch (error) {
      // A `Failure` means refused input, such as a password that is too short or an e-mail address
      // already taken, and brings the form back with one notice for all cases. Other errors pass
      // through.
      if (!(error instanceof Failure)) throw error;
      return form("Cette adresse e-mail ou ce mot de passe ne convient pas.");
    }
    return redirect(`/${REGISTRATION}/end?registered=1`);
  });

  router.get(`${REGISTRATION}/end`, () =>
    html(page("C’est terminé", "<p>Vous pouvez fermer cette page.</p>")),
  );
}
