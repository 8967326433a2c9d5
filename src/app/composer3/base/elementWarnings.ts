import { fromEvent, takeUntil } from "rxjs";
import type { PageElement } from "@/composer/composition/PageElement";
import { ValidationCheck, Validator } from "@/composer/composition/Validator";
import type { Editor } from "@/composer/editor/Editor";
import type { View } from "@/composer/model/View";
import { View2D } from "@/composer/model/View2D";
import type { ScenePointerEvent } from "@/duvane/scene/events";
import { createStyleClass } from "@/vrx-ui/branding/styleClass";
import type { PopoverComponent } from "@/vrx-ui/overlay/PopoverComponent";
import { collectPictureQualityMetrics, describeBadQuality } from "../indicators/pictureQuality";

/** CSS pixels. */
const BLEED_BUTTON_SIZE = 32;

/** One text for each check that the element fails. */
export function getElementWarningMessage(
  element: PageElement,
  view: View | null,
  printResolution: number,
): string[] {
  return element
    .validate(new Validator({ printResolution }))
    .getFailures()
    .map(({ check }) =>
      check === ValidationCheck.BadPictureQuality
        ? getQualityIndicatorMessage(element, view, printResolution)
        : nuvel.message(`app.tenzo.pageElement.failedValidation.${check}`),
    );
}

/** Empty unless the element shows a picture that is too small. */
export function getQualityIndicatorMessage(
  element: PageElement,
  view: View | null,
  printResolution: number,
): string {
  if (!printResolution || !(view instanceof View2D)) return "";
  const metric = collectPictureQualityMetrics(view, printResolution).find(
    ({ pictureElementId }) => pictureElementId === element.getId(),
  );
  return metric?.isBadQuality ? describeBadQuality([metric]) : "";
}

/** Opens the popover at the warning icon that was tapped, until the device is turned. */
export function openAtWarningIcon(
  popover: PopoverComponent,
  tap: ScenePointerEvent,
  iconSize: number,
): void {
  const [onPage, onIcon] = [tap.getPosition(), tap.getNodePosition()];
  const left = onPage.getX() - onIcon.getX() - iconSize / 2;
  const top = onPage.getY() - onIcon.getY() - iconSize / 2;
  popover.openAtElement(new DOMRect(left, top, iconSize, iconSize));
  fromEvent(window, "orientationchange")
    .pipe(takeUntil(popover.afterClose))
    .subscribe(() => popover.close());
}

/** A style class that fills the round bleed button with the pattern that the canvas shows. */
export async function createBleedButtonClass(editor: Editor): Promise<string> {
  const color = String(editor.getBleedOverlayIconColor());
  const size = BLEED_BUTTON_SIZE * devicePixelRatio;
  const image = await editor.createBleedImage(size, size, true, devicePixelRatio);
  return createStyleClass({
    "": { backgroundImage: image && `url("${image.src}")` },
    "svg-icon": { color, fill: color },
  });
}
