import type { ToasterService } from "@/vrx-ui/toast/ToasterService";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

const TOAST_DURATION = 8000;

/** Tells which key switches snapping off, and waits twice as long each time before it tells again. */
export class SnapStruggleHint {
  private nextSnapStruggleHint = Number.NEGATIVE_INFINITY;
  private snapStruggleDelay = 60_000;
  private readonly snapStruggleDelayMultiplier = 2;

  constructor(
    private readonly toaster: Pick<ToasterService, "showSimpleMessageToast">,
    private readonly vrxApp: Pick<VistrelXApp, "platform" | "OSName">,
  ) {}

  handleSnapStruggle(now = Date.now()): void {
    if (now < this.nextSnapStruggleHint) return;
    this.nextSnapStruggleHint = now + this.snapStruggleDelay;
    this.snapStruggleDelay *= this.snapStruggleDelayMultiplier;
    this.showSnapStruggleToast();
  }

  private showSnapStruggleToast(): void {
    const system =
      this.vrxApp.platform === "osx" || this.vrxApp.OSName === "Mac OS" ? "osx" : "win";
    const message = nuvel.message(`app.tenzo.snapping.${system}.struggleToast`);
    this.toaster.showSimpleMessageToast(message, TOAST_DURATION);
  }
}
