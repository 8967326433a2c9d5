/*
 * Picks the address that suits the kind of picture and the device, has the platform complete it
 * for a size, and fades the picture in. Without an address nothing is drawn.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from "@angular/core";
import { FadeIn } from "../../shared/directives/FadeIn";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** The head picture of a navigation page, of the type "mainTeaser", or that of a tile. */
@Component({
  selector: "nav-page-image",
  imports: [FadeIn],
  template: `
    @if (imageUrl(); as source) {
      <img fadeIn alt="" [class]="type()" [src]="source" />
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NavPageImage {
  readonly type = input("");
  readonly varImageType = input<qem.presentation.PresentationVarImageType>();
  readonly image = input<qem.presentation.PresentationResource | null>();

  private readonly isPhone = inject(VistrelXApp).device === "phone";

  /**
   * An empty `type` gives an empty address and so no picture. The last argument is 800 for
   * "mainTeaser" and 260 for other types, so a tile asks for a smaller one.
   */
  protected readonly imageUrl = computed(() => {
    const url = this.type() && this.chooseUrl();
    return url && qem.presentation.getImageUrl(url, 2400, this.type() === "mainTeaser" ? 800 : 260);
  });

  private chooseUrl(): string | null | undefined {
    const { presentation } = qem;
    const [image, size] = [this.image(), this.varImageType()];
    if (image instanceof presentation.PresentationImage) return image.getUrl();
    // This kind needs a size: without `varImageType` there is no address and no img appears.
    if (image instanceof presentation.PresentationVarImage) return size && image.getUrl(size);
    if (image instanceof presentation.PresentationDeviceSpecificImage) {
      return image.getUrl(this.isPhone ? "PHONE" : "DESKTOP");
    }
    return null;
  }
}
