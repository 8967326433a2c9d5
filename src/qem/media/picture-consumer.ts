import type { PictureConsumerAction } from "./actions/picture-consumer-action";

type Picture = nuvel.io.Picture;

/** Whatever takes pictures from a picture list: an editor, or another list. */
export interface PictureConsumer {
  /** The pictures that it uses. */
  getPictures(): readonly Picture[];
  /** Also those that it doesn't show now. Left out by those that show all. */
  getAllPictures?(): readonly Picture[];
  applyPictures(pictures: Picture[]): unknown;
  /** Left out by those that take any. */
  canApplyPictures?(pictures: readonly Picture[]): boolean;
  onPicturesChanged(): nuvel.ListenerList<null>;
  /** Its ability to take pictures has changed. */
  onApplyPicturesChanged(): nuvel.ListenerList<null>;
  /** What the list's context menu offers. */
  getPictureActions(): readonly PictureConsumerAction[];
  isDestroyed(): boolean;
}
