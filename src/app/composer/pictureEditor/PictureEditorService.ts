import { service } from "../../utils/bridge/marks";
import { ScopedListenerList } from "../../utils/bridge/ScopedListenerList";

export interface PictureEditorOptions {
  readonly picture: qem.picedit.EditablePicture;
  /** A picture without a cropping starts with its format turned to the picture's orientation. */
  readonly adaptCropperTargetSize: boolean;
}

/** Opens the picture editor dialog of the current page, if it has one. */
@service()
export class PictureEditorService {
  readonly showEditorDialogListeners = new ScopedListenerList<PictureEditorOptions>();

  openPictureEditor(options: PictureEditorOptions): void {
    this.showEditorDialogListeners.trigger(options);
  }
}
