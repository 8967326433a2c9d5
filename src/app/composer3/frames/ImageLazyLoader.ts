import { Component, input, signal } from "@angular/core";
import { type ImageFactory, LazyLoadingImgDirective } from "@/vrx-ui/lazy/LazyLoadingImgDirective";

/** A lazily made image that keeps its place, so that its list doesn't jump when it arrives. */
@Component({
  selector: "image-lazy-loader",
  imports: [LazyLoadingImgDirective],
  template: `
    <div [style.aspect-ratio]="isLoaded() ? null : aspectRatio()">
      <img
        alt=""
        draggable="false"
        [uiLazyLoadingImg]="imageSourceResolver()"
        [uiLazyLoadingPreloadArea]="150"
        (uiLazyLoadingOnImageLoadEnd)="isLoaded.set(true)"
      />
    </div>
  `,
  styles: `
    :host { display: flex; align-items: center; }
    div, img { display: block; width: 100%; }
    img:not([src]) { height: 0; }
  `,
})
export class ImageLazyLoader {
  readonly imageSourceResolver = input<ImageFactory>();
  /** Width over height of the image to come. */
  readonly aspectRatio = input(1);

  protected readonly isLoaded = signal(false);
}
