import type { UpdateService } from "../../update/UpdateService";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

/** Whoever comes home is told of new content. A browser always has the newest. */
export function checkForUpdate(
  updates: Pick<UpdateService, "checkForUpdate">,
  { runtime }: Pick<VistrelXApp, "runtime">,
): void {
  if (runtime === "browser") return;
  updates.checkForUpdate().catch((error) => console.warn("The check for updates failed:", error));
}
