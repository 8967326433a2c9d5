import { ElementType, type Page } from "../../../composition";
import { RuledAction } from "../../actions/ruled-action";
import { askQuestion, showFailureToast } from "../../dialogs";
import type { Editor } from "../../editor/editor";
import { createLayoutUri } from "./layout-uri";

const KEY = "qem.composer.saveLayout.overwrite";

async function saveLayout(editor: Editor, page: Page): Promise<void> {
  const isExport = editor.isLayoutExportActive();
  if (
    !page.getBackground() &&
    page.getElements().every((element) => element.getType() === ElementType.SVG)
  ) {
    showFailureToast("qem.composer.saveEmptyLayout.message");
    return;
  }
  const layout = page.convertToLayout(createLayoutUri(), isExport);
  const custom = (await page.getComposition()!.loadPackages()).getCustomPackage();
  if (custom.getSimilarLayout(layout, 0, isExport)) {
    showFailureToast("qem.composer.customLayoutDuplicate.message");
    return;
  }
  const used = page.getUsedLayout();
  const overwrites =
    isExport && used?.isCustom() && custom.isLayoutInUse(used)
      ? await SaveLayoutAction.openConfirmOverwriteDialog()
      : false;
  if (overwrites === null || editor.isDestroyed()) return;
  if (custom.addPageLayout(layout, isExport)) {
    // Only now: a full storage must not cost the old layout too.
    if (overwrites && used) custom.deletePageLayout(used);
    qem.notification
      .showSimpleToast(
        nuvel.message("qem.composer.customLayoutSaved.message"),
        qem.notification.ToastDuration.LONG,
      )
      .done();
    editor.onCustomLayoutSaved().trigger(layout);
  } else {
    showFailureToast("qem.composer.customLayoutNotSaved.message");
  }
  if (!isExport) editor.markResourceAsRecentlyUsed(layout);
  page.overrideUsedLayout(layout);
}

/** Keeps the arrangement of the selected page as a layout of the user's own. */
export class SaveLayoutAction extends RuledAction {
  constructor(editor: Editor) {
    super("saveLayout", {
      isVisible: () => editor.isCustomLayoutAllowed(),
      isEnabled: () => editor.getSelectedPage() !== null,
      run: () => saveLayout(editor, editor.getSelectedPage()!.getPage()).done(),
    });
  }

  /** Resolves whether to overwrite; with null for not saving at all. */
  static openConfirmOverwriteDialog(): Promise<boolean | null> {
    return askQuestion(KEY, "qem-composer-layoutlist-save-overwrite-dialog", [
      ["qem.composer.button.cancel", "left space", null],
      [`${KEY}.overwriteButton`, "qem-composer-layoutlist-save-overwrite-button right", true],
      [`${KEY}.newLayoutButton`, "qem-composer-layoutlist-save-new-button right space main", false],
    ]);
  }
}
