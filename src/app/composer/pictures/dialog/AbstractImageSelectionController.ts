import { inject } from "../../../utils/bridge/marks";
import type {
  ImageSelectionOptions,
  ImageSelectionService,
  LocalSourceState,
  SnsState,
} from "../ImageSelectionService";

export type ImageSelectionScope = angular.dialog.IDialogScope & ImageSelectionOptions;

/** Binds the picture list of a template, and its add buttons, to the current consumer. */
@inject("$scope", "$element", "ImageSelectionService")
export abstract class AbstractImageSelectionController {
  readonly pictureList: qem.media.PictureList;

  constructor(
    protected readonly scope: ImageSelectionScope,
    element: JQuery,
    protected readonly service: ImageSelectionService,
  ) {
    const list = new qem.media.PictureList(element.find(".picture-list")[0]);
    this.pictureList = list;
    list.setPictureConsumer(scope.consumer ?? service.getCurrentPictureConsumer());
    service.currentSourceListeners.add(this.currentSourceChanged, this, scope);
    service.snsStateListeners.add(this.snsStateChanged, this, scope);
    service.localSourceStateListeners.add(this.localSourceStateChanged, this, scope);
    service.currentPictureConsumerListeners.add(list.setPictureConsumer, list, scope);

    const buttons = element
      .find("#addSelected, #addAll")
      .toArray()
      .map((button) => new qem.media.AddToPictureConsumerButton(button));
    for (const button of buttons) {
      button.setPictureList(list);
      button.onTrigger().add(this.imagesAdded, this);
    }
    scope.$on("$destroy", () => {
      list.clear();
      for (const widget of [...buttons, list]) widget.destroy();
    });
  }

  protected abstract currentSourceChanged(source: qem.io.FileSelector): void;
  protected abstract snsStateChanged(state: SnsState): void;
  protected abstract localSourceStateChanged(state: LocalSourceState): void;
  protected abstract imagesAdded(): void;
}
