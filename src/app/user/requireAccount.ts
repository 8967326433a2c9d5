import type { UserService } from "./UserService";

/**
 * Before a screen saves what it shows of an account, or of none yet. Returns false when the customer won't log in again.
 * All windows of a browser share the session: rejects with a text when somebody else is logged in by now.
 */
export async function requireAccount(
  users: Pick<UserService, "askUserToLogin" | "getLoggedInUser">,
  userId: string,
): Promise<boolean> {
  let present = await users.getLoggedInUser();
  // Once the session has run out, the server would take the changes for a new account.
  if (userId !== "" && present.id === "") {
    if (!(await users.askUserToLogin())) return false;
    present = await users.getLoggedInUser();
  }
  if (present.id !== userId) throw nuvel.message("app.user.error.otherAccount", present.email);
  return true;
}
