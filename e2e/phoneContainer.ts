import type { Page } from "@playwright/test";
import { changePreferences } from "./test";

declare global {
  interface Window {
    /** What the test sees and decides of the container that it stands for. */
    container: {
      /** From 0 to 1; the download ends with 1. */
      download(progress: number): void;
      failDownload(): void;
      hasQuit: boolean;
    };
  }
}

/** Has the page run as in the phone container, without offline data and without Wi-Fi. */
export async function openInPhoneContainer(page: Page): Promise<void> {
  await changePreferences(page, {
    runtime: "phone",
    platform: "android",
    operationMode: "offline",
    kelo: { baseUrl: "https://updates.example/" },
  });
  await page.route("https://updates.example/exportCustomer*", (route) =>
    route.fulfill({ json: { id: 7 } }),
  );
  await page.route("https://updates.example/latestChange/7*", (route) =>
    route.fulfill({ json: { timestamp: Date.now() } }),
  );
  await page.route("**/qem-native-phone.js", (route) =>
    route.fulfill({ contentType: "text/javascript", body: `(${installContainer})()` }),
  );
  await page.goto("/");
}

/** Runs in the page, in place of the container's bridge script. */
function installContainer(): void {
  type Update = qem.update.Update;

  class PhoneUpdateService extends qem.update.AbstractUpdateService {
    private lastApplied: number | null = null;
    private finish: (status: "APPLIED" | "FAILED" | "PAUSED_BY_USER" | "ABORTED") => void =
      () => {};

    getLastAppliedTimestamp = async () => this.lastApplied;
    protected setLastCheckedTimestamp = async () => {};
    protected initializeRuntimeSpecificFunctionality = async () => {};
    protected shutdownRuntimeSpecificFunctionality = async () => {};
    protected loadOfflineProjects = async () => [];
    protected pauseUpdate = async () => this.finish("PAUSED_BY_USER");
    protected resumeUpdate = async () => {};
    abort = async () => this.finish("ABORTED");

    protected prepareUpdate = async (type: "INITIAL" | "INCREMENTAL", timestamp: number) => {
      const update = new qem.update.Update(timestamp, 48_000_000, type);
      update.setPausable(true);
      return update;
    };

    protected async performUpdate(
      update: Update,
      onProgress: (progress: number, key?: string) => void,
    ): Promise<Update> {
      update.setStatus("IN_PROGRESS");
      Object.assign(window.container, {
        download: (progress: number) => {
          if (progress < 1) onProgress(progress, "qem.update.progress.DOWNLOAD_PERFORM");
          else this.finish("APPLIED");
        },
        failDownload: () => this.finish("FAILED"),
      });
      update.setStatus(
        await new Promise((resolve) => {
          this.finish = resolve;
        }),
      );
      if (update.getStatus() === "APPLIED") this.lastApplied = update.getTimestamp();
      return update;
    }
  }

  class PhoneRuntime extends qem.runtime.BrowserRuntime {
    override getId = () => "phone";
    override getConnectionClass = () => qem.runtime.NetworkConnectionClass.CELL;
    override isAppUpdateCheckSupported = () => true;
    override canQuitApp = () => true;
    override quitApp = () => {
      window.container.hasQuit = true;
    };

    protected override async createServices(): Promise<void> {
      await super.createServices();
      this.updateService = new PhoneUpdateService(this);
    }
  }

  window.container = { download() {}, failDownload() {}, hasQuit: false };
  qem.runtime.Runtime.RUNTIMES["phone"] = new PhoneRuntime();
}
