import type { Router } from "@angular/router";
import type { ProjectService } from "../../project/ProjectService";
import type { DeviceStatusService } from "../../services/device/DeviceStatusService";
import "../../project/ProjectService";
import { component, directive, inject } from "../../utils/bridge/marks";
import type { ComposerService } from "../ComposerService";

const button = (type: string, handler: string) => `
  <button type="button" class="tool ${type}" ng-click="button.${handler}()"
    title="{{ ::(button.tooltipKey || button.key + '.tooltip') | message }}">
    <span>{{ ::button.key | message }}</span>
  </button>`;

@component({
  controllerAs: "button",
  template: button("{{ ::button.saveAs ? 'saveProjectAs' : 'saveProject' }}", "save"),
  bindings: { key: "@", tooltipKey: "@?", saveAs: "<?" },
})
@inject("ProjectService", "DeviceStatusService")
export class ToolbarButtonSaveProject {
  saveAs?: boolean;

  constructor(
    private readonly projects: ProjectService,
    private readonly deviceStatus: Pick<DeviceStatusService, "getDeviceOnline">,
  ) {}

  save(): void {
    const { projects } = this;
    const online = projects.isCurrentProjectOnline();
    const isOutOfReach = online && !this.deviceStatus.getDeviceOnline();
    if (this.saveAs || !projects.getCurrentProject() || isOutOfReach)
      projects.openSaveProjectDialog();
    // A save that fails has told the user.
    else projects.storeProject(online).catch(() => false);
  }
}

@directive()
@inject("$element", "Router")
export class LoadProject {
  constructor(element: JQuery, router: Pick<Router, "navigateByUrl">) {
    element.on("click", () => void router.navigateByUrl("/project/list"));
  }
}

@component({
  controllerAs: "button",
  template: button("productPreview", "preview"),
  bindings: { key: "@", tooltipKey: "@?", cartItem: "<" },
})
@inject("ComposerService")
export class ToolbarButtonProductPreview {
  cartItem?: qem.cart.CompositionCartItem;

  constructor(private readonly composer: Pick<ComposerService, "openProductPreviewDialog">) {}

  preview(): void {
    if (this.cartItem) this.composer.openProductPreviewDialog(this.cartItem);
  }
}
