import { keepText } from "../utils/keepText";
import type { VistrelXApp } from "../vrx/VistrelXApp";
import { fetchStartPictures } from "./fetchShop";

/** Milliseconds. The first screen can do without a session, as when the device is offline. */
const LONGEST_WAIT = 10_000;

/** Opens the server session. The start doesn't wait for it for ever; the requests go on behind the first screen. */
export async function openSession(app: VistrelXApp, showsShop: boolean): Promise<void> {
  await nuvel.waitAtMost(connect(app, showsShop), LONGEST_WAIT);
}

async function connect(app: VistrelXApp, showsShop: boolean): Promise<void> {
  try {
    await qem.core.session.open();
  } catch (error) {
    console.warn("The application starts without a session:", error);
    return;
  }
  if (!showsShop) return;
  fetchStartPictures(app);
  await introduceClient(app);
}

/** Tells the server who shows its shop, and then in which language: it may set the session up anew in between. */
async function introduceClient({ locale }: VistrelXApp): Promise<void> {
  const clientId = qem.core.session.getClientId();
  keepText(localStorage, "qem.clientId", clientId);
  await qem
    .post(qem.core.paths.session.clientId, { clientId })
    .catch((error) => console.warn("Re-configuration of client ID failed!", error));
  await qem.post(qem.core.paths.session.locale(locale));
}
