import { component, input } from "../../../../utils/bridge/marks";

/** The buttons that work on the selected pictures of the book. */
@component({
  template: `
    <button
      type="button"
      class="wizard-tool"
      title="{{ ::'qem.media.actions.remove.selected' | message }}"
      button-action="removeSelectedPictures"
      action-provider="selectionTools.list"
    >
      <svg-icon path="images/delete_outline"></svg-icon>
    </button>
    <toggle-selection-button class="wizard-tool" [list]="selectionTools.list"></toggle-selection-button>
    <preview-tool list="selectionTools.list"></preview-tool>
  `,
})
export class SelectionTools {
  @input() list?: qem.media.PictureList;
}
