import type { PictureElement } from "@/composer/composition/PictureElement";
import type { Editor } from "@/composer/editor/Editor";
import type { PanelComponentDescriptor } from "../ui/panelComponents";

type SessionEditor = Pick<Editor, "getConfig" | "getTransactionManager" | "setLockedElement">;

/**
 * The time during which a phone's panel is open: its changes become one undo step or are rolled back, and the
 * canvas leaves the selected picture to the panel. That lock is the editor's, so that it is never saved.
 */
export class PanelSession {
  private readonly marker;
  private readonly settings;

  constructor(
    private readonly editor: SessionEditor,
    readonly descriptor: PanelComponentDescriptor,
    picture: PictureElement | null,
  ) {
    this.marker = editor.getTransactionManager()?.mark(true) ?? null;
    editor.setLockedElement(picture);

    const config = editor.getConfig();
    const { cropping, pictureSelection, selection, autoCommitTransforms } = config;
    this.settings = { cropping, pictureSelection, selection, autoCommitTransforms };
    config.pictureSelection = false;
    config.selection = false;
    if (descriptor.identifier === "croppingEditor") config.autoCommitTransforms = false;
    else config.cropping = false;
  }

  end(confirmed: boolean): void {
    const history = this.editor.getTransactionManager();
    try {
      if (confirmed) history?.commit();
      else history?.rollback(this.marker);
    } finally {
      this.editor.setLockedElement(null);
      Object.assign(this.editor.getConfig(), this.settings);
    }
  }
}
