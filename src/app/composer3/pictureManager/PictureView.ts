import { ChangeDetectionStrategy, Component, computed, input, output } from "@angular/core";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import type { Picture } from "@/picture/Picture";
import { PictureImageLoader } from "@/picture/PictureImageLoader";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { LazyLoadingImgDirective } from "@/vrx-ui/lazy/LazyLoadingImgDirective";
import { languageTag } from "../../shared/filters/localizeDate";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { DeleteIcon } from "../buttons/DeleteIcon";

/** A picture's tile, with how often the design uses it. */
@Component({
  selector: "picture-view",
  imports: [AssetUrlPipe, DeleteIcon, LazyLoadingImgDirective, MessagePipe, SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button
      type="button"
      class="preview"
      [attr.aria-label]="picture()?.getName()"
      (click)="$event.detail === 0 && onActivate.emit()"
    >
      <img alt="" [uiLazyLoadingImg]="loadPreview()" [uiLazyLoadingPreloadArea]="150" />
    </button>
    @if (usedCount(); as count) {
      <span
        class="badge"
        role="img"
        [title]="'app.tenzo.pictureManager.counter.tooltip' | message: count"
        (pointerdown)="$event.preventDefault(); $event.stopImmediatePropagation()"
      >
        @if (count > 1) {
          {{ count }}
        } @else {
          <ui-svg-icon [imageUrl]="'images/tenzo/check' | assetUrl" [size]="14" />
        }
      </span>
    } @else if (showDeleteIcon() && usedCount() === 0) {
      <delete-icon [title]="'app.tenzo.pictureManager.deletePicture.tooltip' | message" (onDelete)="onDelete.emit()" />
    }
    @if (isCover()) {
      <span class="cover">Cover</span>
    }
  `,
  styles: `
    :host { position: relative; display: block; border-radius: var(--r-s); background: #f9f9f9; box-shadow: var(--shadow-1); }
    .preview { display: flex; align-items: center; justify-content: center; width: 100%; height: 100%; cursor: grab; }
    img { max-width: 100%; max-height: 100%; pointer-events: none; }
    img:not([src]) { visibility: hidden; }
    .badge {
      position: absolute;
      top: -10px;
      right: -10px;
      display: grid;
      place-items: center;
      min-width: 20px;
      height: 20px;
      padding: 0 3px;
      border-radius: 18px;
      background: var(--accent);
      color: var(--on-accent);
      font-size: var(--font-small);
      line-height: 1;
    }
    delete-icon { transition: scale 100ms; }
    delete-icon:hover { scale: 1.1; }
    .cover { position: absolute; inset: auto 0 0; padding-block: 4px; background: #eee; box-shadow: var(--shadow-1); text-align: center; }
    :host(.dragEffect) { background: none; box-shadow: none; }
    :host(.dragEffect) > :not(.preview) { display: none; }
  `,
  host: {
    "[attr.title]": "tooltip()",
    "[style.width.px]": "size()",
    "[style.height.px]": "size()",
    "[style.min-width.px]": "size()",
    "[style.min-height.px]": "size()",
  },
})
export class PictureView {
  readonly picture = input<Picture | null>();
  /** In pixels, as is `renderSize`. */
  readonly size = input(100);
  readonly renderSize = input(128);
  /** Without one, the tile has neither badge nor delete icon. */
  readonly usedCount = input<number | null | undefined>(0);
  readonly isCover = input(false);
  readonly showDeleteIcon = input(false);
  readonly onDelete = output();
  /** By a key or a screen reader, which can neither drag nor double-tap. */
  readonly onActivate = output();

  protected readonly tooltip = computed(() => {
    const picture = this.picture();
    if (!picture) return "";
    const date = picture.getCreationDate();
    const language = languageTag();
    return `${picture.getName()}\n${date.toLocaleDateString(language)} - ${date.toLocaleTimeString(language)}`;
  });

  protected readonly loadPreview = computed(() => {
    const [picture, size] = [this.picture(), this.renderSize()];
    return async () => {
      if (!picture) throw new Error("Failed to load picture preview: picture is not set");
      const cachedImage = PictureImageLoader.getInstance().loadImage(
        picture,
        size,
        GlobalImageCache.getInstance(),
      );
      return (await cachedImage.getPromise()) as HTMLImageElement;
    };
  });
}
