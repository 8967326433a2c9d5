import type { QEMFunction } from "./storage-function";

/** A menu item that runs a function. */
export class FunctionOption extends nuvel.ui.MenuItem {
  static {
    nuvel.register(this, "qem.storage.FunctionOption");
  }

  constructor(storageFunction: QEMFunction | null) {
    super();
    this.setLabelText(storageFunction?.getTitle() ?? "");
    this.on("trigger", () => storageFunction?.exec());
  }
}

/** A menu of functions in a dialog of its own. */
export class FunctionOptionsDialogMenu extends nuvel.ui.Menu {
  static {
    nuvel.register(this, "qem.storage.FunctionOptionsDialogMenu");
  }

  private readonly dialog = new nuvel.ui.Dialog();

  constructor() {
    super();
    const { dialog } = this;
    const title = nuvel.message("qem.storage.functionOptionsDialog.title");
    dialog.addClass("qem-storage-functionoptionsdialog").setModal(true).setAutoClose(true);
    dialog.setTitle(title).append(this);
    this.element.ariaLabel = title;
    const close = dialog.addButton(nuvel.message("qem.storage.functionOptionsDialog.button.close"));
    // The menu is the main thing here, not the button.
    close.addClass("btn quiet").onTrigger().add(this.close, this);
    this.on("trigger", this.close, this);
  }

  open(): void {
    this.dialog.open();
    this.element.focus();
  }

  close(): void {
    this.dialog.close();
  }

  override destroy(): void {
    if (this.dialog.isBeingDestroyed()) super.destroy();
    else this.dialog.destroy();
  }
}
