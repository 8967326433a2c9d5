import type { VistrelXApp } from "../vrx/VistrelXApp";

/** Opens the server session. The application also starts without one, as when it is offline. */
export async function openSession(app: VistrelXApp): Promise<void> {
  const session = await qem.core.session.open().catch(() => undefined);
  if (!session || app.runtime !== "browser" || app.platform === "lumora") return;

  const clientId = qem.core.session.getClientId();
  localStorage.setItem("qem.clientId", clientId);
  // Neither needs the other.
  await Promise.all([
    qem
      .post("qem/cart/clientId", { clientId })
      .catch((error) => console.warn("Re-configuration of client ID failed!", error)),
    qem.post(`qem/session/locale?locale=${app.locale}`),
  ]);
}
