import type { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import { config } from "@/nuvel/core/config";
import type { CachedImage } from "@/nuvel/core/images/cached-image";
import { register } from "@/nuvel/core/registry";
import { NuvelFile, type Picture } from "@/nuvel/io/files";
import { orientationToRotation } from "@/nuvel/io/metadata/image-metadata";
import { pictureImageLoader } from "@/nuvel/io/picture-image-loader";
import { UploaderPicture } from "@/nuvel/io/uploader-files";
import { HybridPicture, type UploadablePicture } from "../../io/hybrid";
import { imageCache } from "../../io/image-cache";
import { ProgressStep } from "../../progress";
import type { PictureUpload } from "../items/picture-sizes";
import { stoppable } from "./stoppable";

const PREVIEW_SIZE = 256;
/** On a phone, a picture takes about as long to be prepared as to be sent. */
const HALF = 0.5;

/** Uploads pictures one after another, each made as small as its products allow. */
export abstract class AbstractUploadPictures extends ProgressStep<Picture[]> {
  static {
    register(this, "qem.cart.progress.AbstractUploadPictures");
  }

  private running: CancelablePromise<Picture> | null = null;
  /** The picture that is being prepared, while none is on its way. */
  private preparing: PictureUpload | null = null;
  private endPreview = () => {};

  constructor(pictures: readonly PictureUpload[], stepId: string) {
    super(
      (resolve, reject) => {
        const cancel = stoppable((checkCanceled) => this.run(pictures, checkCanceled))(
          resolve,
          reject,
        );
        return (confirm) => {
          if (cancel) cancel(confirm);
          void this.running?.cancel();
        };
      },
      stepId,
      true,
      true,
      pictures.length,
    );
  }

  /** Makes the file that will be sent. */
  protected abstract preparePicture(entry: PictureUpload): Promise<void>;

  protected abstract uploadPicture(entry: PictureUpload): CancelablePromise<Picture>;

  /** While one picture is on its way, the next is prepared; more of them would only fill the memory. */
  private async run(
    pictures: readonly PictureUpload[],
    checkCanceled: () => void,
  ): Promise<Picture[]> {
    const uploaded: Picture[] = [];
    this.setItemsLeft(pictures.length);
    let counted: Promise<void> = Promise.resolve();
    try {
      for (const entry of pictures) {
        const preparation = this.preparePicture(entry);
        // Ignored failures are met where the result is awaited.
        counted.then(() => this.showPreparation(entry)).catch(() => undefined);
        await preparation;
        this.incProgress(HALF);
        await counted;
        checkCanceled();
        this.preparing = null;
        this.setAction("upload");
        this.running = this.uploadPicture(entry);
        counted = Promise.resolve(this.running).then((picture) => {
          uploaded.push(picture);
          this.setItemsLeft(pictures.length - uploaded.length);
          this.setAction("process");
          this.incProgress(HALF);
        });
        counted.catch(() => undefined);
      }
      await counted;
    } catch (error) {
      void this.running?.cancel();
      // Photos are often moved together, and whoever then chooses some of them again wants no second prints.
      for (const { picture } of pictures) {
        const file = HybridPicture.getInitialOf(picture);
        if (file instanceof UploaderPicture) void file.exists();
      }
      throw error;
    } finally {
      this.endPreview();
    }
    return uploaded;
  }

  private showPreparation(entry: PictureUpload): void {
    this.preparing = entry;
    this.setAction("process");
    this.startSubStep(1);
    this.showPreview(entry);
  }

  protected setPrepared(entry: PictureUpload, share: number): void {
    if (entry === this.preparing) this.setSubProgress(share);
  }

  /** Until the next one is shown, also when its image arrives later. */
  protected showPreview({ cachedImg, picture }: PictureUpload): void {
    this.endPreview();
    if (!cachedImg) return;
    const show = () => this.setPicture(createPreview(cachedImg, picture));
    show();
    cachedImg.onUpdate().add(show);
    this.endPreview = () => cachedImg.onUpdate().remove(show);
  }
}

export class UploadPictures extends AbstractUploadPictures {
  static {
    register(this, "qem.cart.progress.UploadPictures");
  }

  static readonly ID = "uploadPictures";

  constructor(pictures: readonly PictureUpload[], stepId = UploadPictures.ID) {
    super(pictures, stepId);
  }

  protected override async preparePicture(entry: PictureUpload): Promise<void> {
    entry.cachedImg ??= pictureImageLoader.loadImage(entry.picture, PREVIEW_SIZE, imageCache);
    if (!config.getBoolean("qem.upload.picture.resize.enable", true)) return;
    const length = Math.round(entry.size.getMaximum());
    await new Promise<void>((resolve, reject) => {
      (entry.picture as UploadablePicture).prepareForUpload(length, resolve, reject, (share) =>
        this.setPrepared(entry, share),
      );
    });
  }

  protected override uploadPicture(entry: PictureUpload): CancelablePromise<Picture> {
    const { picture } = entry;
    let sent = -1;
    this.showPreview(entry);
    return NuvelFile.upload(
      [picture],
      [],
      ({ fileUploaded, fileTotal }) => {
        if (sent < 0) this.startSubStep(fileTotal);
        // A file that is tried again begins at 0 once more; the user has seen more than that.
        sent = Math.max(sent, fileUploaded);
        this.setSubProgress(sent);
      },
      true,
    )
      .finally(() => {
        entry.cachedImg = null;
      })
      .then(() => picture);
  }
}

/** The image in its own element, which the style sheet turns upright by its class. */
export function createPreview(cachedImage: CachedImage, picture: Picture): HTMLImageElement {
  const image = cachedImage.getImage();
  const preview = new Image();
  if (image instanceof HTMLImageElement) preview.src = image.src;
  const degrees = 90 * orientationToRotation(picture.getOrientation());
  if (degrees > 0) preview.className = `rotation-${degrees}`;
  return preview;
}
