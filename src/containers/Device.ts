import type { FileArea, OfflineData, Reservations } from "@/qem-native/common/container";
import { Controls } from "./Controls";
import { Disk } from "./Disk";
import { Exports } from "./Exports";
import { Gallery } from "./Gallery";
import { Network } from "./Network";
import { Popup } from "./Popup";
import type { ContainerKind } from "./records";
import { Texts } from "./Texts";
import { Transfers } from "./Transfers";
import { Updates } from "./Updates";

/** When every stand-in container was installed. */
export const INSTALLED = Date.UTC(2025, 5, 1);

const DAY = 24 * 60 * 60 * 1000;

/**
 * What a native container would do, done by the page and the local server. The three faces give it the form
 * that each bridge expects. Dispatches "closeRequest" for them.
 */
export class Device extends EventTarget {
  /** Ends in "/". */
  readonly url: string;
  readonly controls = new Controls();
  readonly popup = new Popup();
  readonly texts = new Texts(this.controls);
  readonly network: Network;
  readonly gallery: Gallery;
  readonly transfers: Transfers;
  readonly updates: Updates;
  readonly exports: Exports;
  /** What the application has asked for that leaves no other trace: a name, then its arguments. */
  readonly calls: unknown[][] = [];

  readonly files: FileArea;
  readonly reservations: Reservations;
  readonly offlineData: OfflineData;

  /** Each browser profile has one device of each kind. */
  constructor(kind: ContainerKind) {
    super();
    const key = `containers.${kind}`;
    const id = localStorage.getItem(key) ?? `${kind}-${crypto.randomUUID()}`;
    localStorage.setItem(key, id);
    this.url = `${location.origin}/device/${id}/`;

    const [system, files, store] = ["system", "files", "store"].map(
      (area) => new Disk(`${this.url}${area}/`),
    );
    this.network = new Network(this.url);
    this.gallery = new Gallery(this.url, system);
    this.transfers = new Transfers(this.controls, this.gallery);
    this.updates = new Updates(
      system,
      this.controls,
      this.network,
      // The desktops come with data of today; a phone downloads them first.
      kind === "phone" ? null : Math.floor(Date.now() / DAY) * DAY,
    );
    this.exports = new Exports(this.gallery, store);

    this.files = {
      write: (path, text) => files.write(path, text),
      read: async (path) => (await files.read(path)).text(),
      exists: (path) => files.exists(path),
      remove: (path) => files.remove(path),
    };
    this.reservations = {
      getInfos: (_, ids) =>
        Promise.all(ids.map(async (id) => ({ id, exists: await this.gallery.disk.exists(id) }))),
      reserve: (context, ids) => this.gallery.reserve(context, ids),
      release: (context) => this.gallery.release(context),
    };
    this.offlineData = {
      getBaseUrl: async () => `${this.url}local/`,
      getLastApplied: () => this.updates.getLastApplied(),
      setLastChecked: (time) => this.updates.setLastChecked(time),
    };
  }

  /** An operation that is only noted in `calls`. */
  noted(name: string): (...values: unknown[]) => Promise<void> {
    return async (...values) => {
      this.calls.push([name, ...values]);
    };
  }

  /** As when the user closes the window. */
  requestClose(): void {
    this.dispatchEvent(new Event("closeRequest"));
  }

  /** A page can't close itself, so it covers the application. */
  async quit(restart: boolean): Promise<void> {
    this.calls.push(["quit", restart]);
    if (restart) location.reload();
    else this.cover("L’application est fermée. Rechargez la page pour la relancer.").showModal();
  }

  toast(text: string, seconds: number): void {
    const toast = this.cover(text);
    toast.role = "status";
    toast.style.cssText += "position: fixed; top: auto; bottom: 96px; z-index: 10000";
    toast.open = true;
    setTimeout(() => toast.remove(), 1000 * seconds);
  }

  async openInSystemBrowser(url: string): Promise<void> {
    this.calls.push(["openInSystemBrowser", url]);
    if (/^https?:/.test(url)) window.open(url, "_blank", "noopener");
  }

  /** As the phone and the Windows container tell the page of a new connection. */
  announceConnections(): void {
    this.network.addEventListener("change", () => {
      window.dispatchEvent(new Event(this.network.isOnline() ? "online" : "offline"));
      window.dispatchEvent(new Event("networkconnection"));
    });
  }

  private cover(text: string): HTMLDialogElement {
    const dialog = document.body.appendChild(document.createElement("dialog"));
    dialog.style.cssText =
      "margin: auto; padding: 16px 24px; border: 0; border-radius: 10px; color: #fff; background: #333;";
    dialog.textContent = text;
    return dialog;
  }
}
