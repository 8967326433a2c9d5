import { component, input } from "../../../utils/bridge/marks";
import type { PictureListStep } from "./PictureListStep";

/** The three buttons that size the pictures of a step. */
@component({
  template: `
    <button
      type="button"
      class="wizard-tool"
      ng-repeat="(size, count) in ::{ large: 1, medium: 2, small: 4 }"
      title="{{ ::'app.wizard.previewSize.' + size | message }}"
      aria-pressed="{{ size === previewSizes.step.previewSize }}"
      ng-click="previewSizes.step.setPreviewSize(size)"
    >
      <svg-icon path="images/wizard/perRow{{ ::count }}"></svg-icon>
    </button>
  `,
})
export class PreviewSizes {
  @input() step!: PictureListStep;
}
