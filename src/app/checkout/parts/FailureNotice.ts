import type { ToasterService } from "../../services/ToasterService";

/** Tells of a failure, no longer than until the next attempt. */
export class FailureNotice {
  private toast?: unknown;

  constructor(private readonly toaster: Pick<ToasterService, "showFailureToast">) {}

  async show(text: string): Promise<void> {
    this.toast = await this.toaster.showFailureToast(text);
  }

  hide(): void {
    // A container shows messages of its own, which can't be taken back.
    if (this.toast instanceof nuvel.ui.Toast) this.toast.hide();
  }
}
