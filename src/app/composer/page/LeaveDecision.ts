import { inject } from "@angular/core";
import { ProjectService } from "../../project/ProjectService";
import { QuitAppService } from "../../services/device/QuitAppService";
import { ComposerService } from "../ComposerService";
import { ComposerConfirmService } from "../confirm/ComposerConfirmService";
import { ConfirmQuitDecision } from "../confirm/ConfirmQuitDecision";

const { DontQuit, DiscardChanges, SaveAndQuit } = ConfirmQuitDecision;

/** Milliseconds for which the user sees that the project was saved. */
const QUIT_DELAY = 1000;

/** What becomes of unsaved changes when the older editor is left, or the application closed. */
export class LeaveDecision {
  private readonly composer = inject(ComposerService);
  private readonly confirms = inject(ComposerConfirmService);
  private readonly projects = inject(ProjectService);
  private readonly quitting = inject(QuitAppService);

  async canQuit(): Promise<ConfirmQuitDecision> {
    const { composer, projects } = this;
    composer.editor?.finishPendingCommands();
    if (!composer.productChanged) return DiscardChanges;
    const decision = await this.confirms.confirmWithSaveOption(composer.editor?.getCartItem());
    if (decision !== SaveAndQuit) return decision;
    // A save that rejects has told the user.
    if (await projects.storeProject(projects.isCurrentProjectOnline()).catch(() => false)) {
      return decision;
    }
    console.error("User chose SaveAndQuit but storing the project failed. Switching to DontQuit");
    return DontQuit;
  }

  async canLeave(): Promise<boolean> {
    const decision = await this.canQuit();
    if (decision === DiscardChanges || decision === SaveAndQuit) return true;
    if (decision !== DontQuit) {
      console.error(`Unexpected decision '${decision}' - Defaulting to canDeactivate = false`);
    }
    return false;
  }

  async quitApp(): Promise<void> {
    const decision = await this.canQuit();
    if (decision === SaveAndQuit) setTimeout(() => this.quitting.quitApp(), QUIT_DELAY);
    else if (decision === DiscardChanges) this.quitting.quitApp();
  }
}
