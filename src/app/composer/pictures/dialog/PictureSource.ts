import type { DeviceStatusService } from "../../../services/device/DeviceStatusService";
import { applyScopeIfSafe } from "../../../utils/bridge/applyScope";
import { component, inject, input } from "../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";
import type { ImageSelectionService } from "../ImageSelectionService";

type Tab = "local" | "remote";

/** The sources of the picture selection dialog, each with a tab: the device and the cloud albums. */
@component({ templateUrl: "PictureSource.ng.html" })
@inject("$scope", "$element", "ImageSelectionService", "DeviceStatusService", "vrxApp")
export class PictureSource {
  @input() showLocalTab = false;

  readonly showCloudTab: boolean;
  activeTab: Tab = "local";
  hasFailed = false;
  private remoteSource!: qem.io.FileSelector;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    private readonly service: ImageSelectionService,
    private readonly deviceStatus: DeviceStatusService,
    vrxApp: VistrelXApp,
  ) {
    this.showCloudTab = vrxApp.getBrandingValue(["isAvailable", "socialNetworks"], true);
  }

  get offline(): boolean {
    return !this.deviceStatus.getDeviceOnline();
  }

  $postLink(): void {
    const source = new qem.io.FileSelector(this.element.find("#remote-source")[0]);
    this.remoteSource = source;
    if (this.showCloudTab && !this.offline) this.checkCustomer();
    source.on("hierarchyChanged", this.handleHierarchyChanged, this);
    source.onInitialized().add(this.handleInitialized, this);
    this.deviceStatus.addOnlineListener(this.handleOnlineState, this, this.scope);
    if (!this.showLocalTab && this.showCloudTab) this.selectTab("remote");
  }

  /** A login in another window changes whose albums there are. */
  private checkCustomer(): void {
    qem.core.session
      .update()
      .catch((error) => console.warn("Nobody knows whose the online albums are:", error));
  }

  $onDestroy(): void {
    this.remoteSource?.destroy();
  }

  selectTab(target: Tab): void {
    if (target === this.activeTab || (target === "remote" && this.offline)) return;
    this.activeTab = target;
    if (target === "remote") {
      this.service.setCurrentSource(this.remoteSource);
      this.service.setCurrentFolder(null, []);
      this.showAlbums();
    }
  }

  /** Announces the album that was open last, or starts the online storage once more after a failure. */
  showAlbums(): void {
    const { remoteFileSystem } = qem.io;
    this.hasFailed = false;
    remoteFileSystem.init(
      () => remoteFileSystem.regenerate(),
      (error) => {
        console.warn("Unable to open the online storage:", error);
        this.hasFailed = true;
        applyScopeIfSafe(this.scope);
      },
    );
  }

  private handleInitialized(): void {
    const list = this.remoteSource.getFileSelectorComponent() as qem.storage.StorageList;
    if (list.hasActiveContent()) this.scope.$evalAsync(() => this.selectTab("remote"));
  }

  private handleHierarchyChanged(
    _: unknown,
    type: string | null,
    childCount: number,
    pictureCount: number,
  ): void {
    this.service.setSnsState(type, childCount, pictureCount);
    applyScopeIfSafe(this.scope);
  }

  private handleOnlineState(online: boolean): void {
    if (this.showLocalTab && !online) this.selectTab("local");
    // Without tabs, the user could not get to the albums of a dialog that was opened offline.
    if (!this.showLocalTab && this.showCloudTab && online) this.selectTab("remote");
  }
}
