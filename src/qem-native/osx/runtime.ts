import type { InstalledFont, OfflineData } from "../common/container";
import { NativeRuntime } from "../common/runtime";
import { logFailure } from "../common/text-upload";
import { ask, osx, withPromises } from "./container";
import { getUnscaledFileUrl, OSXPicture, osxFileSystem } from "./file-system";
import { OSXPopupWindow } from "./popup-window";
import { OSXProjectExtension } from "./project-extension";
import { OSXProjectService } from "./project-service";
import { OSXTextImage, uploadTextFile } from "./text-image";
import { OSXToaster } from "./toaster";
import { OSXUpdateService } from "./update-service";

export class OSXRuntime extends NativeRuntime {
  readonly projectExtension = new OSXProjectExtension();

  constructor() {
    super("osx");
  }

  protected getOfflineData = () => withPromises<OfflineData>(osx().offlineData);

  protected listFonts(): Promise<readonly InstalledFont[]> {
    return ask((done, fail) => osx().text.listFonts(done, fail));
  }

  protected async createServices(): Promise<void> {
    osx().general.addCloseRequestHandler(
      () => this.onCloseRequest().trigger(null),
      () => {},
      (error) => console.error("Unable to follow requests to close the window", error),
    );
    await qem.runtime.documentReady();
    const projects = new OSXProjectService(this);
    this.fileSystem = osxFileSystem;
    this.offlineProjectService = projects;
    this.updateService = new OSXUpdateService(this, projects, this.getOfflineData);
    this.toaster = new OSXToaster();
    this.popupWindow = new OSXPopupWindow();
    this.textImageClass = OSXTextImage;
    this.followNotifications();
    installOrientationLock();
  }

  private followNotifications(): void {
    const on = (name: string, callback: () => void) =>
      osx().notifications.registerCallback(callback, name);
    on("VRConnectionTypeDidChange", () => {
      for (const type of [this.isOnline() ? "online" : "offline", "networkconnection"]) {
        document.dispatchEvent(new CustomEvent(type, { bubbles: true, detail: {} }));
      }
    });
    on("UIApplicationDidEnterBackgroundNotification", () => this.onPause().trigger(null));
    on("UIApplicationDidBecomeActiveNotification", () => this.onResume().trigger(null));
  }

  override quitApp(restart = false): void {
    osx().general.quit(restart);
  }

  override updateApp(): void {
    osx().general.updateApplication();
  }

  override getExternalPictures(): Promise<readonly nuvel.io.Picture[]> {
    return this.projectExtension.getAllPictures();
  }

  async downloadPictureByUrl(url: string, context: string): Promise<OSXPicture> {
    const { DOWNLOAD_CONTEXT } = qem.runtime.Runtime;
    const picture = await OSXPicture.import(url, {}, DOWNLOAD_CONTEXT);
    await OSXPicture.retain(picture.getId(), context);
    await OSXPicture.release(picture.getId(), DOWNLOAD_CONTEXT);
    return picture;
  }

  override async downloadImage(url: string, context: string): Promise<string> {
    return (await this.downloadPictureByUrl(url, context)).getId();
  }

  override async uploadLocalTextImage(id: string): Promise<qem.io.ServerTextImage> {
    return uploadTextFile(await logFailure("Loading text image failed: ", getUnscaledFileUrl(id)));
  }
}

/** The web view has none of its own. */
function installOrientationLock(): void {
  const target = screen as { orientation?: { lock?(orientation: string): Promise<void> } };
  target.orientation ??= {};
  target.orientation.lock ??= async (orientation) => {
    if (orientation.startsWith("portrait")) osx().general.enforceOrientation(0);
    else if (orientation.startsWith("landscape")) osx().general.enforceOrientation(1);
  };
}
