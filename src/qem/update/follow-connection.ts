/*
 * Remembers the updates that the service announces and goes through them whenever the connection
 * or the permission for metered connections changes. Both events lead to `follow`, which resumes,
 * pauses or leaves each update.
 */
import { type ContainerRuntime, NetworkConnectionClass } from "../core/container-runtime";
import { PauseReason, type Update, UpdateStatus } from "./update";
import type { UpdateService } from "./update-service";

/** Pauses the updates that the connection no longer allows, and resumes them when it does again. */
export function followConnection(
  service: UpdateService,
  runtime: ContainerRuntime,
  isPausing: () => boolean,
): void {
  let updates: readonly Update[] = [];
  service.onUpdateAvailable().add((update) => {
    // Finished updates are dropped when a new one comes, so that the list doesn't keep growing.
    updates = [...updates.filter((known) => !known.isFinished()), update];
  });
  const follow = (connection: NetworkConnectionClass, isMeteredAllowed: boolean) => {
    console.debug(
      "Network connection or settings concerning metered connections have changed. Checking if updates need to be paused or resumed...",
    );
    const isMetered = connection === NetworkConnectionClass.CELL;
    // Being online is required in any case; CELL also needs the permission. So CELL without it
    // counts as little as no connection.
    const isUsable = runtime.isOnline() && (!isMetered || isMeteredAllowed);
    const report = (error: unknown) => console.warn("The update did not follow:", error);
    for (const update of updates) {
      // An update that the user has paused has another status, so that a better connection doesn't
      // resume it against the user's wish.
      const isWaiting = update.getStatus() === UpdateStatus.PAUSED_DUE_TO_CONNECTIVITY;
      if (update.isResumable() && isWaiting) {
        if (!isUsable) continue;
        console.log(
          isMetered
            ? "Resuming Update using CELL connection (metered allowed)"
            : `Resuming Update using connection: ${connection}`,
        );
        // Not awaited, so that the loop goes on; a refusal, for example because the service is
        // busy, is just logged.
        service.resume(update).catch(report);
      } else if (!update.isPausable() || isPausing()) {
        console.debug("The update needs neither to be paused nor resumed:", update);
      } else if (isUsable) {
        console.log("Connection or permission change, continuing Update...");
      } else {
        console.log(
          isMetered && !isMeteredAllowed
            ? "Pausing Update: Not allowed to use CELL connection"
            : "Pausing Update: Connection lost",
        );
        service.pause(update, PauseReason.CONNECTIVITY).catch(report);
      }
    }
  };
  // Each event brings one of the two values, and the other is read at that moment.
  service
    .onMeteredConnectionAllowedChange()
    .add((isAllowed) => follow(runtime.getConnectionClass(), isAllowed));
  runtime
    .onConnectionClassChange()
    .add((connection) => follow(connection, service.isMeteredConnectionAllowed()));
}
