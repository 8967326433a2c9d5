import type { UserService } from "./UserService";

/**
 * Before a screen saves what it shows of an account, or of one that is still to be made. Returns false when the customer
 * won't log in again, and rejects with a text when somebody else is logged in by now.
 */
export async function requireAccount(
  users: Pick<UserService, "askUserToLogin" | "whoseAccount">,
  shown: Pick<qem.user.User, "id" | "plainEmail">,
): Promise<boolean> {
  let account = await users.whoseAccount(shown);
  // Once the session has run out, the server would take the changes for a new account.
  if (account.whose === "none" && shown.id !== "") {
    if (!(await users.askUserToLogin())) return false;
    account = await users.whoseAccount(shown);
  }
  if (account.whose === "other") {
    throw nuvel.message("app.user.error.otherAccount", account.user.email);
  }
  return true;
}
