import {
  type EditablePicture,
  type EditablePictureProvider,
  FOREGROUND_PRIORITY,
  getQuarterTurns,
  switchProvider,
} from "./editable-picture";
import { croppedEditablePictureImageLoader } from "./editable-picture-image-loader";
import "./editable-picture-viewer.css";

/** Shows an editable picture cropped, filtered and upright. */
export class EditablePictureViewer extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.picedit.EditablePictureViewer");
  }

  private readonly image = this.getOrCreateChild("div", "image");
  private provider: EditablePictureProvider | null = null;
  private editablePicture: EditablePicture | null = null;
  private awaited: nuvel.CachedImage | null = null;
  private useTargetSize = false;
  private fixedSize: nuvel.Dimension | null = null;
  private isFixedSizeTurnable = false;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.onResize().add(this.updatePreview, this);
    const provider = nuvel.ui.get(this.getData("provider"));
    if (provider) this.setProvider(provider as unknown as EditablePictureProvider);
  }

  setProvider(provider: EditablePictureProvider | null): void {
    const old = this.provider;
    if (provider === old) return;
    this.provider = provider;
    switchProvider(old, provider, this.setEditablePicture, this);
  }

  setup(picture: EditablePicture | null, useTargetSize = false, cover = false): void {
    this.useTargetSize = useTargetSize;
    this.setUseCssBackgroundSizeCoverInsteadOfContain(cover);
    this.setEditablePicture(picture);
  }

  private setEditablePicture(picture: EditablePicture | null): void {
    const old = this.editablePicture;
    if (old && !nuvel.isDestroyed(old)) {
      old.onEditablePictureChanged().remove(this.updatePreview, this);
    }
    picture?.onEditablePictureChanged().add(this.updatePreview, this);
    this.editablePicture = picture;
    if (picture !== old) this.image.element.style.backgroundImage = "none";
    this.stopWaiting();
  }

  setUseTargetSize(useTargetSize: boolean): void {
    this.useTargetSize = useTargetSize;
    this.updatePreview();
  }

  /** Holds over the target size. A turnable format stands upright for upright pictures. */
  setFixedSize(size: nuvel.Dimension | null, isTurnable = false): void {
    this.fixedSize = size;
    this.isFixedSizeTurnable = isTurnable;
    this.updatePreview();
  }

  setUseCssBackgroundSizeCoverInsteadOfContain(cover: boolean): void {
    this.image.toggleClass("cover", cover);
  }

  updatePreview(): void {
    if (this.awaited) return;
    const editable = this.editablePicture;
    if (!editable?.getPicture()) {
      this.image.element.style.backgroundImage = "none";
      this.removeClass("loading error");
      return;
    }
    const size = this.getSize().getMaximum() * nuvel.ui.window.getDevicePixelRatio();
    const cached = croppedEditablePictureImageLoader.loadImage(editable, size, qem.imageCache);
    const image = cached.getImage();
    if (image) this.showImage(editable, image as HTMLImageElement);
    this.toggleClass("loading", cached.isLoading()).toggleClass("error", cached.isError());
    if (!cached.isLoading()) return;
    if (size > 0) cached.setPriority(FOREGROUND_PRIORITY);
    this.awaited = cached;
    cached.onUpdate().add(this.stopWaiting, this);
  }

  private stopWaiting(): void {
    this.awaited?.onUpdate().remove(this.stopWaiting, this);
    this.awaited = null;
    this.updatePreview();
  }

  private showImage(editable: EditablePicture, image: HTMLImageElement): void {
    const turns = getQuarterTurns(editable);
    for (const each of [1, 2, 3]) this.image.toggleClass(`rotation-${90 * each}`, each === turns);
    this.image.toggleClass("mirrored", editable.isMirrored());
    this.image.element.style.backgroundImage = `url(${JSON.stringify(image.src)})`;

    // The box is laid out as the picture is stored, and turned about its centre by the style sheet.
    const size = this.getSize();
    const isSwapped = turns % 2 === 1 && size.getWidth() !== size.getHeight();
    const area = isSwapped ? size.swap() : size;
    let target = this.fixedSize ?? (this.useTargetSize ? editable.getTargetSize() : null);
    const isTurnable = this.fixedSize && this.isFixedSizeTurnable;
    if (target && (isTurnable ? liesAcross(image, target) : isSwapped)) target = target.swap();
    const { width, height } = (target?.contain(area).getSize() ?? area).round().toObject();
    const [x, y] = [(size.getWidth() - width) / 2, (size.getHeight() - height) / 2];
    this.image.setOuterBounds(new nuvel.Rectangle(x, y, width, height));
  }
}

/** A square turns no format. Scaling may have cost it a pixel. */
function liesAcross({ width, height }: HTMLImageElement, format: nuvel.Dimension): boolean {
  return Math.abs(width - height) > 1 && width > height !== format.getAspectRatio() > 1;
}
