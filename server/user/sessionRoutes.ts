import { paths } from "../../src/qem/core/paths";
import type { ClientCheckRecord } from "../../src/qem/records/session";
import type { Carts } from "../cart/Carts";
import { empty, file, html, json } from "../http/Answer";
import { badRequest, Failure } from "../http/Failure";
import type { Router } from "../http/Router";
import type { Sessions } from "../session/Sessions";
import { webFontNames, webFontsCss, webFontsScript } from "../shop/older/webFonts";
import type { Users } from "./Users";

export function addSessionRoutes(
  router: Router,
  sessions: Sessions,
  users: Users,
  carts: Carts,
): void {
  router.get(paths.session.state, async (call) => {
    const session = await sessions.of(call);
    return json(sessions.stateOf(session, users.isOneOrderUser(session.userId)));
  });

  router.post(paths.session.locale(""), async (call) => {
    const locale = call.query.get("locale") ?? "";
    if (!/^[a-z]{2,3}([_-][A-Za-z]{2,4})*$/.test(locale)) {
      throw badRequest(`"${locale}" is no locale`);
    }
    await sessions.change(await sessions.of(call), { locale });
    return empty;
  });

  router.post(paths.session.clientId, async (call) => {
    const { clientId } = await call.record();
    if (typeof clientId !== "string" || !/^[\w-]{8,64}$/.test(clientId)) {
      throw badRequest(`"${clientId}" is no client id`);
    }
    const session = await sessions.of(call);
    if (!carts.isOpenTo(clientId, session.userId)) {
      throw new Failure(403, "FORBIDDEN", "This client id belongs to another customer");
    }
    if (session.userId !== null) {
      const { userId } = session;
      await carts.change(clientId, () => ({ userId }));
    }
    await sessions.change(session, { clientId });
    return empty;
  });

  const check: ClientCheckRecord = { status: "OK", message: "" };
  router.get(paths.session.clientCheck, () => json(check));

  // There is no content server: design resources come from this one.
  router.get(paths.session.cloudResources, () => json(null));

  router.get(paths.session.webFonts, () => json(webFontNames));
  router.get(paths.session.webFontsCss, () => file("text/css; charset=utf-8", webFontsCss));
  router.get("qem-opdata/scripts/fonts.js", () =>
    file("text/javascript; charset=utf-8", webFontsScript),
  );
  router.get(paths.session.track(""), () => html(""));
}
