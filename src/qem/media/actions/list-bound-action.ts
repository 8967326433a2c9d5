import type { PictureList } from "../picture-list";

/** An action that is updated whenever a picture list's content, selection or consumer changes. */
export abstract class ListBoundAction<
  L extends PictureList<unknown> = PictureList<unknown>,
> extends nuvel.ui.Action {
  constructor(protected readonly list: L) {
    super();
    for (const changes of this.getChanges()) changes.add(this.update, this);
  }

  private getChanges(): nuvel.ListenerList<null>[] {
    const { list } = this;
    return [
      list.onSelectionChanged(),
      list.onPicturesChanged(),
      list.onApplyPicturesToConsumerChanged(),
    ];
  }

  override destroy(): void {
    if (!this.list.isDestroyed())
      for (const changes of this.getChanges()) changes.remove(this.update, this);
    super.destroy();
  }
}
