import { component, input } from "../../../utils/bridge/marks";

/** The button that shows a list's selected picture in large. */
@component({
  template: `
    <button
      type="button"
      class="wizard-tool"
      title="{{ ::'qem.media.actions.preview' | message }}"
      button-action="picturePreview"
      button-picture-preview
      action-provider="previewTool.list"
    >
      <svg-icon path="images/wizard/preview"></svg-icon>
    </button>
  `,
})
export class PreviewTool {
  @input() list?: nuvel.ui.ActionProvider;
}
