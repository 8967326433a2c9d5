/*
 * Drives the offline notice through a series of connection states with hand-made services and
 * records the `initial` flag of each notice it opens. The first state is what the device reports
 * at the start; later ones go to the listener that the dialog has registered.
 */
import { expect, it } from "vitest";
import type { Dialog } from "../../services/dialog/Dialog";
import type { DialogOptions } from "../../services/dialog/DialogService";
import { createApp } from "../../testing/application";
import { stub } from "../../testing/stub";
import { OfflineDialog } from "./OfflineDialog";

/** The notices that the changes of the connection have opened: true for one that greets the user. */
async function follow(operationMode: "online" | "offline", ...changes: readonly boolean[]) {
  let online = changes[0]!;
  let listener = (_online: boolean) => {};
  const opened: boolean[] = [];
  const open = ({ scope }: DialogOptions) => {
    opened.push((scope as { readonly initial: boolean }).initial);
    let close!: () => void;
    const closePromise = new Promise<void>((resolve) => {
      close = resolve;
    });
    return Object.assign(stub<Dialog>({ close }), { closePromise });
  };
  const deviceStatus = {
    getDeviceOnline: () => online,
    addOnlineListener: (added: typeof listener) => {
      listener = added;
    },
  };
  new OfflineDialog(stub({}), deviceStatus, stub({ open }), createApp({ operationMode })).$onInit();
  for (const change of changes.slice(1)) {
    // Stored before the listener runs, since the dialog asks `getDeviceOnline` again once a notice
    // has closed.
    online = change;
    listener(change);
  }
  // Lets the handler of `closePromise` run before the result is read. With [false, true, false]
  // the last change finds the closing dialog still set, so only that handler opens the second
  // notice.
  await Promise.resolve();
  return opened;
}

it.each([
  ["greets the user", "online", [false], [true]],
  ["comes with the loss of the connection, once", "online", [true, false, false], [false]],
  [
    "comes back when the connection is lost while it closes",
    "online",
    [false, true, false],
    [true, false],
  ],
  ["is not needed with data on the device", "offline", [false, true, false], []],
] as const)("the notice without a connection %s", async (_, mode, changes, expected) => {
  expect(await follow(mode, ...changes)).toEqual(expected);
});
