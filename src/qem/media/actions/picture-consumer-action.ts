import type { PictureList } from "../picture-list";
import { PictureListAction } from "./picture-list-action";

/** What a consumer offers to do with the pictures of a list. */
export abstract class PictureConsumerAction extends nuvel.ui.Action {
  static {
    nuvel.register(this, "qem.media.actions.PictureConsumerAction");
  }

  /** Sets the name and the state of the list's action. */
  abstract updateWithPictureList(action: nuvel.ui.Action, list: PictureList<unknown>): void;

  abstract executeWithPictureList(list: PictureList<unknown>): void;

  /** It follows the list until the caller destroys it. */
  getPictureListAction(list: PictureList<unknown>): PictureListAction {
    return new PictureListAction(this, list);
  }
}
