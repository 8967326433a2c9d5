import { DestroyRef, inject } from "@angular/core";
import { ScreenLockOrientation, WorkflowService } from "../services/routing/WorkflowService";

/** Lets the user turn the device for typing, as long as the page that asks is shown. */
export function unlockScreenWhileShown(): void {
  const workflow = inject(WorkflowService);
  workflow.lockScreen(ScreenLockOrientation.Unlocked);
  inject(DestroyRef).onDestroy(() => workflow.setupDefaultScreenLock());
}
