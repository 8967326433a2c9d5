import { GlobalModule } from "../../utils/bridge/GlobalModule";
import type { ButtonAction } from "./ButtonAction";

interface PreviewScope extends angular.IScope {
  actionProvider?: qem.composer.Editor | qem.media.PictureList;
  closeDialog(): void;
}

/** An action button of an editor or a picture list, which shows that one's picture large. */
GlobalModule.directive("buttonPicturePreview", () => ({
  restrict: "EA",
  require: "buttonAction",
  transclude: true,
  scope: { actionProvider: "=" },
  // Not a template URL: the button's action would be bound only after it has arrived.
  template: `
    <ng-transclude></ng-transclude>
    <div nuvel-dialog class="picture-preview-dialog">
      <div class="preview"></div>
      <div class="bottom-bar">
        <button type="button" class="btn" ng-click="closeDialog()">
          {{ ::"app.editor.previewDialog.close" | message }}
        </button>
      </div>
    </div>`,
  link(previewScope, element, _attributes, button) {
    const scope = previewScope as PreviewScope;
    const provider = scope.actionProvider;
    const dialog = nuvel.ui.get(element.find(".picture-preview-dialog")[0], nuvel.ui.Dialog)!;
    const area = dialog.element.querySelector<HTMLElement>(".preview");
    // Inside the button the dialog's clicks would press it again.
    document.body.append(dialog.element);
    scope.closeDialog = () => dialog.close();

    const open = (title: string, preview: { updatePreview(): void }) => {
      dialog.setTitle(title).open();
      preview.updatePreview();
    };
    const destroyWithScope = (widget: nuvel.Object) =>
      scope.$on("$destroy", () => widget.isDestroyed() || widget.destroy());

    if (provider && "setPicturePreview" in provider) {
      const viewer = new qem.picedit.EditablePictureViewer(area);
      provider.setPicturePreview(viewer);
      (button as ButtonAction).setOnTriggerFn(() =>
        open(provider.getEditablePicture()?.getPicture()?.getName() ?? "", viewer),
      );
      dialog.onHide().add(() => viewer.isDestroyed() || viewer.setup(null));
      destroyWithScope(viewer);
    } else if (provider && "onShowPicturePreview" in provider) {
      const preview = new qem.media.PicturePreview(area);
      const show = (picture: nuvel.io.Picture) => {
        preview.setPicture(picture);
        open(picture.getName(), preview);
      };
      provider.onShowPicturePreview().add(show);
      scope.$on("$destroy", () => {
        if (!provider.isDestroyed()) provider.onShowPicturePreview().remove(show);
      });
      destroyWithScope(preview);
    }
  },
}));
