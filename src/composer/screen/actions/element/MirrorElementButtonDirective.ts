import { Directive, Input } from "@angular/core";
import { Cropping } from "@/picture/Cropping";
import { normalizeRadians } from "@/zirca/math";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import type { MirrorOrientation } from "../../../composition/mirroring";
import type { PageElement } from "../../../composition/PageElement";
import { PictureElement } from "../../../composition/PictureElement";
import { SelectionButtonDirective } from "../SelectionButtonDirective";

@Directive({ selector: "[mirrorElementButton][composer]" })
export class MirrorElementButtonDirective extends SelectionButtonDirective {
  @Input() orientation: MirrorOrientation = "horizontal";

  protected isEnabled(elements: readonly PageElement[]): boolean {
    return elements.length > 0 && elements.every((element) => !element.isEmpty());
  }

  execute(): void {
    for (const element of this.getSelectedElements())
      mirror(element, this.orientation === "vertical");
    if (this.commitOnExecute) this.commit();
  }
}

/** An element knows only one way of mirroring; the other is that and half a turn. */
function mirror(element: PageElement, isVertical: boolean): void {
  if (element instanceof PictureElement && element.isEmpty()) return;
  element.atomic(() => {
    element.setMirrored(!element.isMirrored());
    if (element instanceof PictureElement) mirrorCropping(element, isVertical);
    else if (isVertical) element.setRotation(element.getRotation() + Math.PI);
  });
}

/** Keeps the same part of the photo in sight. One that is stored on its side mirrors top to bottom. */
function mirrorCropping(element: PictureElement, isVertical: boolean): void {
  const picture = element.getPicture();
  const isSwapped =
    picture !== null &&
    ExifOrientation.isSwap(ExifOrientation.fromTransform(picture.getTransform()));
  const cropping = element.getCropping();
  element.setCropping(
    new Cropping(
      isSwapped ? cropping.getX() : 1 - cropping.getX(),
      isSwapped ? 1 - cropping.getY() : cropping.getY(),
      cropping.getWidth(),
      cropping.getHeight(),
      normalizeRadians((isSwapped === isVertical ? 0 : Math.PI) - cropping.getRotation()),
    ),
  );
}
