import type { PictureList } from "./picture-list";

const ACTIONS: Partial<Record<string, string>> = {
  ADD_SELECTED: "addSelectedPicturesToConsumer",
  ADD_ALL: "addAllPicturesToConsumer",
};

/** Hands a list's pictures to its consumer, and says how many. Without a type: the selected ones, or else all. */
export class AddToPictureConsumerButton extends nuvel.ui.Button {
  static {
    nuvel.register(this, "qem.media.AddToPictureConsumerButton");
  }

  static readonly TYPE_ADD_SELECTED = "ADD_SELECTED";
  static readonly TYPE_ADD_ALL = "ADD_ALL";

  setPictureList(list: PictureList | null): void {
    const name = ACTIONS[this.getData("addType", "")] ?? "addSelectedOrAllPicturesToConsumer";
    this.setAction(list?.getAction(name) ?? null);
  }

  protected override showAction(): void {
    this.updateButton();
  }

  updateButton(): void {
    this.setText(this.getAction()?.getName() ?? "");
  }
}
