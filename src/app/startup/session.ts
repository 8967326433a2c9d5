import type { VistrelXApp } from "../vrx/VistrelXApp";

/** Opens the server session. The application also starts without one, as when it is offline. */
export async function openSession(): Promise<boolean> {
  return qem.core.session.open().then(
    () => true,
    () => false,
  );
}

/** Tells the server who shows its shop, and in which language. */
export async function introduceClient({ locale }: VistrelXApp): Promise<void> {
  const clientId = qem.core.session.getClientId();
  localStorage.setItem("qem.clientId", clientId);
  // Neither needs the other.
  await Promise.all([
    qem
      .post("qem/cart/clientId", { clientId })
      .catch((error) => console.warn("Re-configuration of client ID failed!", error)),
    qem.post(`qem/session/locale?locale=${locale}`),
  ]);
}
