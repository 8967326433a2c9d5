import { NativeRuntime } from "../common/runtime";
import { uploadTextImage } from "../common/text-upload";
import { runTransfer, win32 } from "./container";
import { WindowsPicture, windowsFileSystem } from "./file-system";
import { WindowsPopupWindow } from "./popup-window";
import { WindowsProjectService } from "./project-service";
import { WindowsTextImage } from "./text-image";
import { WindowsUpdateService } from "./update-service";

export class WindowsRuntime extends NativeRuntime {
  constructor() {
    super("windows");
  }

  protected getOfflineData = () => win32().offlineData;
  protected listFonts = () => win32().text.listWebFonts();

  protected async createServices(): Promise<void> {
    Promise.resolve(
      win32().general.addCloseRequestHandler(() => this.onCloseRequest().trigger(null)),
    ).catch((error) => console.error("Unable to follow requests to close the window", error));
    await qem.runtime.documentReady();
    const projects = new WindowsProjectService(this);
    this.fileSystem = windowsFileSystem;
    this.offlineProjectService = projects;
    this.updateService = new WindowsUpdateService(this, projects, this.getOfflineData);
    this.toaster = new qem.notification.NuvelUiToaster();
    this.popupWindow = new WindowsPopupWindow();
    this.textImageClass = WindowsTextImage;
  }

  override quitApp(restart = false): void {
    void win32().general.quit(restart);
  }

  override async downloadImage(url: string, context: string): Promise<string> {
    const { DOWNLOAD_CONTEXT } = qem.runtime.Runtime;
    const { transfer, picture } = win32();
    const state = await runTransfer(
      await transfer.prepareRemotePictureDownload(url, DOWNLOAD_CONTEXT),
    );
    const id = state.additionalInfo?.pictureId;
    if (!id) throw new nuvel.FatalError(`The download of ${url} has left no picture`);
    await picture.reservePicture(id, context);
    await picture.releasePicture(id, DOWNLOAD_CONTEXT);
    return id;
  }

  protected async downloadPictureByUrl(url: string, context: string): Promise<WindowsPicture> {
    const record = await win32().picture.getPicture(await this.downloadImage(url, context));
    return WindowsPicture.fromRecord(windowsFileSystem, record);
  }

  override uploadLocalTextImage(id: string): Promise<qem.io.ServerTextImage> {
    return uploadTextImage(
      (url, fields) => win32().transfer.preparePictureUpload(id, null, url, fields, true),
      runTransfer,
    );
  }

  override async getPublicClientInfo(): Promise<qem.runtime.PublicClientInfo> {
    const info = await super.getPublicClientInfo();
    const { app, os, offlineData } = await win32().general.getInfo();
    info.clientVersion = String(app?.version ?? "");
    info.osArchitecture = String(os?.arch ?? "");
    info.osName = String(os?.family ?? "");
    info.osVersion = String(os?.name ?? "");
    info.lastUpdateDate = String(offlineData?.updated ?? "");
    return info;
  }
}
