import type { PictureList } from "../picture-list";
import { ListBoundAction } from "./list-bound-action";
import type { PictureConsumerAction } from "./picture-consumer-action";

/** A consumer's action as one list offers it. */
export class PictureListAction extends ListBoundAction {
  static {
    nuvel.register(this, "qem.media.actions.PictureListAction");
  }

  constructor(
    private readonly consumerAction: PictureConsumerAction,
    list: PictureList<unknown>,
  ) {
    super(list);
    this.update();
  }

  override update(): void {
    this.consumerAction.updateWithPictureList(this, this.list);
  }

  override execute(): void {
    this.consumerAction.executeWithPictureList(this.list);
    super.execute();
  }
}
