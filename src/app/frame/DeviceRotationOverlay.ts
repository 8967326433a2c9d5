import { ScreenLockOrientation, type WorkflowService } from "../services/routing/WorkflowService";
import { applyScopeIfSafe } from "../utils/bridge/applyScope";
import { component, inject } from "../utils/bridge/marks";

/**
 * Asks the user to turn the device where the application can't keep the screen's orientation itself. The
 * style sheet shows it only while the device is held the wrong way.
 */
@component({ templateUrl: "DeviceRotationOverlay.ng.html" })
@inject("$scope", "WorkflowService")
export class DeviceRotationOverlay {
  orientationLock: ScreenLockOrientation = ScreenLockOrientation.Unlocked;

  constructor(
    private readonly scope: angular.IScope,
    workflow: Pick<WorkflowService, "deviceRotationOverlayListeners" | "setupDefaultScreenLock">,
  ) {
    workflow.deviceRotationOverlayListeners.add(this.setRotationLock, this);
    workflow.setupDefaultScreenLock();
  }

  setRotationLock(lock: ScreenLockOrientation): void {
    this.orientationLock = lock;
    applyScopeIfSafe(this.scope);
  }
}
