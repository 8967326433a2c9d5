import { AbstractNativeProjectService } from "../common/project-service";
import { NativeRuntime } from "../common/runtime";
import { PhoneFileSystem, PhonePicture } from "./file-system";
import { plugins } from "./plugins";
import { PhonePopupWindow } from "./popup-window";
import { PhoneTextImage, uploadKeptTextImage } from "./text-image";
import { PhoneUpdateService } from "./update-service";

export class PhoneProjectService extends AbstractNativeProjectService {
  protected getFileArea = () => plugins().files;
  protected getReservations = () => plugins().reservations;
}

export class PhoneRuntime extends NativeRuntime {
  override readonly fileSystem = new PhoneFileSystem();

  constructor() {
    super("phone");
    document.addEventListener("pause", () => this.onPause().trigger(null));
    document.addEventListener("resume", () => this.onResume().trigger(null));
  }

  protected getOfflineData = () => plugins().offlineData;
  protected listFonts = () => plugins().text.listFonts();

  protected async createServices(): Promise<void> {
    await qem.runtime.documentReady();
    const projects = new PhoneProjectService(this);
    this.offlineProjectService = projects;
    this.updateService = new PhoneUpdateService(this, projects, this.getOfflineData);
    this.toaster = new qem.notification.NuvelUiToaster();
    this.popupWindow = new PhonePopupWindow();
    this.textImageClass = PhoneTextImage;
  }

  override quitApp(restart = false): void {
    void plugins().core.exitApp(restart);
  }

  override async updateApp(): Promise<void> {
    const { packageName } = await plugins().core.getApplicationInfo();
    await plugins().browser.openInSystemBrowser(`market://details?id=${packageName}`);
  }

  override async downloadImage(url: string, context: string): Promise<string> {
    const { DOWNLOAD_CONTEXT } = qem.runtime.Runtime;
    const { picture, download } = plugins();
    const handle = await picture.reserveRemotePicture(url, DOWNLOAD_CONTEXT);
    const { pictureId } = await download.start(handle, () => {});
    await picture.reservePicture(pictureId, context);
    await picture.releasePicture(pictureId, DOWNLOAD_CONTEXT);
    return pictureId;
  }

  protected async downloadPictureByUrl(url: string, context: string): Promise<PhonePicture> {
    const record = await plugins().picture.getPicture(await this.downloadImage(url, context));
    return PhonePicture.fromRecord(this.fileSystem, record);
  }

  override uploadLocalTextImage(id: string): Promise<qem.io.ServerTextImage> {
    return uploadKeptTextImage(id);
  }

  override async getPublicClientInfo(): Promise<qem.runtime.PublicClientInfo> {
    const info = await super.getPublicClientInfo();
    const { installTs, lastUpdateTs } = await plugins().core.getApplicationInfo();
    info.installDate = new Date(installTs ?? 0).toISOString();
    info.lastUpdateDate = new Date(lastUpdateTs ?? 0).toISOString();
    return info;
  }
}
