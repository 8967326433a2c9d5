import { vi } from "vitest";
import { createApp } from "../../testing/application";
import { stub } from "../../testing/stub";
import { UpdateService } from "../UpdateService";

type Update = qem.update.Update;

/** A container whose offline data, connection and application version the test decides on. */
export class FakeContainer {
  online = true;
  connection: qem.runtime.NetworkConnectionClass = qem.runtime.NetworkConnectionClass.WIFI;
  lastApplied: number | null = null;
  readonly onOnline = new nuvel.ListenerList<boolean>();
  readonly onClose = new nuvel.ListenerList<unknown>();
  readonly quitApp = vi.fn();

  private readonly lists = {
    onUpdateStarted: new nuvel.ListenerList<Update>(),
    onUpdateResumed: new nuvel.ListenerList<Update>(),
    onUpdatePaused: new nuvel.ListenerList<Update>(),
    onUpdateAborted: new nuvel.ListenerList<Update>(),
    onUpdateFailed: new nuvel.ListenerList<Update>(),
    onUpdateApplied: new nuvel.ListenerList<Update>(),
  };

  readonly updates = {
    ...Object.fromEntries(Object.entries(this.lists).map(([name, list]) => [name, () => list])),
    getLastAppliedTimestamp: async () => this.lastApplied,
    setMeteredConnectionAllowed: vi.fn(),
    check: vi.fn(async (): Promise<Update | null> => null),
    apply: vi.fn(async (update: Update) => {
      update.setStatus("IN_PROGRESS");
      this.tell("onUpdateStarted", update);
      this.tell("onUpdateResumed", update);
    }),
    pause: vi.fn(async (update: Update) => {
      update.setStatus("PAUSED_BY_USER");
      this.tell("onUpdatePaused", update);
      return update;
    }),
    resume: vi.fn(async (update: Update) => {
      update.setStatus("IN_PROGRESS");
      this.tell("onUpdateResumed", update);
      return update;
    }),
    abort: vi.fn(async (update: Update) => this.tell("onUpdateAborted", update)),
  };

  constructor(readonly id = "phone") {}

  tell(event: keyof FakeContainer["lists"], update: Update): void {
    this.lists[event].trigger(update);
  }

  readonly runtime = {
    getId: () => this.id,
    getUpdateService: () => this.updates,
    isAppUpdateCheckSupported: () => true,
    isOnline: () => this.online,
    onOnlineStateChange: () => this.onOnline,
    getConnectionClass: () => this.connection,
    canQuitApp: () => true,
    quitApp: this.quitApp,
    onCloseRequest: () => this.onClose,
  };
}

export function createUpdate(type: "INITIAL" | "INCREMENTAL" = "INITIAL"): Update {
  const update = new qem.update.Update(Date.now(), 1048577, type);
  update.setPausable(true);
  return update;
}

interface Services {
  readonly window?: object;
  readonly items?: readonly object[];
  readonly removeItem?: (item: object) => void;
  readonly quitting?: object;
  readonly photosExtensionMode?: boolean;
  readonly operationMode?: "online" | "offline";
  readonly router?: object;
}

export function createUpdateService(
  { runtime }: FakeContainer,
  {
    items = [],
    removeItem = () => {},
    photosExtensionMode = false,
    operationMode = "offline",
    ...services
  }: Services = {},
): UpdateService {
  return new UpdateService(
    stub(services.window ?? window),
    stub(runtime),
    stub({ getCart: () => ({ getItems: () => items }), removeItem }),
    { resetLoadedState: () => {} },
    stub(services.quitting ?? { setQuitAppListener() {}, removeQuitAppListener() {} }),
    { confirm: () => new Promise(() => {}) },
    { photosExtensionMode },
    createApp({ operationMode }),
    stub(services.router ?? { navigateByUrl: async () => true }),
  );
}
