import { RuledAction } from "../../actions/ruled-action";
import { OneTimeDialog } from "../../dialogs";
import type { Editor } from "../../editor/editor";
import type { LayoutList } from "../layout-list";
import { createLayoutUri } from "./layout-uri";

type Infos = readonly qem.resources.ResourceInfo[];

const KEY = "qem.composer.exportLayoutsDialog";

const getProductId = (editor: Editor) => editor.getCartItem()?.getProduct().getId() ?? null;

export class ExportLayoutsDialogAction extends RuledAction {
  /** Asks for the file's name. The caller opens it. */
  static createDialog(
    infos: Infos,
    editor: Editor,
    name = `layouts-${getProductId(editor)}`,
    extra: object = {},
  ): OneTimeDialog {
    const field = new nuvel.ui.TextField().setValue(name);
    field.element.ariaLabel = nuvel.message(`${KEY}.text`);
    return new OneTimeDialog(`${KEY}.title`)
      .addClass("qem-composer-layoutlist-export")
      .addText(nuvel.message(`${KEY}.text`))
      .append(field)
      .addChoice("qem.composer.button.cancel", "")
      .addChoice(
        `${KEY}.button.download`,
        "qem-composer-layoutlist-exportconfirm-exportbutton main",
        () =>
          ExportLayoutsDialogAction.exportLayouts(
            infos,
            editor,
            field.getValue().trim() || name,
            extra,
          ),
      )
      .closeWith(editor);
  }

  static exportLayouts(infos: Infos, editor: Editor, name: string, extra: object = {}): void {
    const text = JSON.stringify({
      productId: getProductId(editor),
      layouts: infos.map((info) => info.toObject()),
      ...extra,
    });
    const href = URL.createObjectURL(new Blob([text], { type: "application/json" }));
    const link = Object.assign(document.createElement("a"), {
      href,
      download: `${name}.json`,
      hidden: true,
    });
    document.body.append(link);
    link.click();
    URL.revokeObjectURL(href);
    link.remove();
  }
}

/** Exports every page as a layout, for a design that is to serve as a whole. */
export class ExportChainedLayoutAction extends ExportLayoutsDialogAction {
  constructor(editor: Editor) {
    const getPages = () => editor.getComposition()?.getPages() ?? [];
    super("exportChainedLayout", {
      isVisible: () => editor.isLayoutExportActive(),
      isEnabled: () => getPages().length > 1,
      run() {
        const infos = getPages().map(
          (page) =>
            new qem.resources.CustomPageLayoutInfo(
              page.convertToLayout(createLayoutUri("chained/"), editor.isLayoutExportActive()),
            ),
        );
        ExportLayoutsDialogAction.createDialog(infos, editor, undefined, { chained: true }).open();
      },
    });
  }
}

/** Exports all layouts of the user's own. */
export class ExportLayoutsAction extends ExportLayoutsDialogAction {
  constructor(list: LayoutList) {
    const getInfos = () =>
      list.getCustomPackage()?.getResources(qem.resources.ResourceType.PAGELAYOUT) ?? [];
    super("exportLayouts", {
      isVisible: () =>
        list.getEditor()?.isLayoutExportActive() === true && list.getCustomPackage() !== null,
      isEnabled: () => getInfos().length > 0,
      run: () =>
        ExportLayoutsDialogAction.createDialog(getInfos(), list.getEditor() as Editor).open(),
    });
  }
}
