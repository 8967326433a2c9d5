/*
 * Connects the account URLs with the users, sessions and carts. Where a handler needs a customer,
 * `requireUser` comes first, and the account it works on is the session's, not one named in the
 * request. Logging in and registering share one helper, which hands over the cart before it
 * changes the session. Accounts leave through `recordOf`, so the password hash isn't sent.
 */
import { randomUUID } from "node:crypto";
import { paths } from "../../src/qem/core/paths";
import type { Carts } from "../cart/Carts";
import { empty, json } from "../http/Answer";
import type { Call } from "../http/Call";
import type { Router } from "../http/Router";
import type { Session, Sessions } from "../session/Sessions";
import { countries, salutations } from "../shop/countries";
import { textOf } from "./addresses";
import { recordOf, type Users } from "./Users";

export function addUserRoutes(
  router: Router,
  sessions: Sessions,
  users: Users,
  carts: Carts,
): void {
  const { user } = paths;

  /** What a visitor has put into the cart becomes the customer's. */
  const logIn = async (call: Call, session: Session, userId: string) => {
    // If the cart of this session isn't open to the customer, a random id takes its place and the
    // earlier cart isn't changed here.
    const clientId = carts.isOpenTo(session.clientId, userId) ? session.clientId : randomUUID();
    await carts.change(clientId, () => ({ userId }));
    await sessions.logIn(call, session, userId, clientId);
  };

  router.post(user.login, async (call) => {
    const { login, password } = await call.record();
    const found = await users.logIn(textOf(login), String(password ?? ""));
    await logIn(call, await sessions.of(call), found.id);
    return json(recordOf(found));
  });

  router.post(user.logout, async (call) => {
    const { id, userId } = await sessions.of(call);
    // The condition picks this session alone; the customer stays logged in elsewhere.
    if (userId !== null) await sessions.logOut((session) => session.id === id);
    return empty;
  });

  router.get(user.current, async (call) => {
    const { userId } = await sessions.requireUser(call);
    return json(recordOf(users.get(userId)));
  });

  router.post(user.current, async (call) => {
    const session = await sessions.of(call);
    // Read before saving, because afterwards the former hash is gone and a new password couldn't
    // be noticed.
    const old = session.userId === null ? undefined : users.get(session.userId);
    const saved = await users.save(session.userId, await call.record());
    // Without a customer in the session this was a registration, and the new account is logged in
    // at once.
    if (!old) await logIn(call, session, saved.id);
    else if (old.password !== saved.password) {
      // A new password ends the customer's other sessions but keeps this one. Comparing hashes is
      // enough: `save` keeps the old hash unless a password was sent, and a fresh salt makes even
      // the same password differ.
      await sessions.logOut(({ id, userId }) => userId === saved.id && id !== session.id);
    }
    return json(recordOf(saved));
  });

  // The same answer for every name, so that it doesn't tell who has an account. Nothing is mailed.
  router.post(user.lostPassword, async (call) => json(textOf((await call.record())["login"])));

  // There is no other sign-on to keep in step with.
  router.post(user.syncSsoUser, async (call) => {
    await sessions.requireUser(call);
    return empty;
  });

  router.get(user.countries, () => json(countries));
  router.get(user.salutations, () => json(salutations));

  router.get(user.addresses, async (call) => {
    const { userId } = await sessions.requireUser(call);
    return json(users.addressBook(userId));
  });

  router.post(user.saveAddress, async (call) => {
    const { userId } = await sessions.requireUser(call);
    // Saving an address also makes it the one that orders go to.
    return json(await users.saveShippingAddress(userId, await call.json()));
  });

  router.delete(user.deleteAddress(":id"), async (call) => {
    const { userId } = await sessions.requireUser(call);
    // Text that is no number becomes NaN, matches no address and ends as not found.
    await users.deleteAddress(userId, Number(call.param("id")));
    return empty;
  });

  router.get(user.shippingAddress, async (call) => {
    const { userId } = await sessions.requireUser(call);
    return json(users.shippingAddress(userId));
  });

  router.get(user.billingAddress, async (call) => {
    const { userId } = await sessions.requireUser(call);
    return json(users.billingAddress(userId));
  });

  router.post(user.billingAddress, async (call) => {
    const { userId } = await sessions.requireUser(call);
    return json(await users.saveBillingAddress(userId, await call.json()));
  });

  router.post(user.deviatingShippingAddress, async (call) => {
    const { userId } = await sessions.requireUser(call);
    const { active } = await call.record();
    // Only a real `true` switches it on; a missing member or the text "true" switches it off.
    return json(await users.setDeviatingShipping(userId, active === true));
  });

  router.get(user.preferences, async (call) => {
    const { userId } = await sessions.requireUser(call);
    return json({ acceptTracking: users.get(userId).acceptTracking });
  });

  router.post(user.preferences, async (call) => {
    const { userId } = await sessions.requireUser(call);
    const acceptTracking = (await call.record())["acceptTracking"] === true;
    await users.change(userId, { acceptTracking });
    return json({ acceptTracking });
  });
}
