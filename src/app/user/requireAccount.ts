import type { UserService } from "./UserService";

/**
 * Before a screen saves what it shows of an account, or of none yet. All windows of a browser share the session: rejects
 * with a text when somebody else is logged in by now.
 */
export async function requireAccount(
  users: Pick<UserService, "getLoggedInUser">,
  userId: string,
): Promise<void> {
  const { id } = await users.getLoggedInUser();
  if (id !== userId) throw nuvel.message("app.user.error.otherAccount");
}
