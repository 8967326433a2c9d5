import type { ResourceInfoRecord } from "@/qem/resources/model/resource-info";
import { RuledAction } from "../../actions/ruled-action";
import { ReplaceLayoutsCommand } from "../../commands";
import { askQuestion, showFailureToast, showToast } from "../../dialogs";
import type { Editor } from "../../editor/editor";
import type { LayoutList } from "../layout-list";
import { createLayoutUri } from "./layout-uri";

type PageLayout = qem.resources.PageLayout;

interface LayoutFile {
  readonly layouts: readonly ResourceInfoRecord[];
  readonly chained?: boolean;
}

const KEY = "qem.composer.importLayout";

function chooseFiles(onChosen: (files: readonly File[]) => void): void {
  const input = Object.assign(document.createElement("input"), {
    type: "file",
    accept: "application/json",
    multiple: true,
    hidden: true,
  });
  input.addEventListener("change", () => {
    input.remove();
    onChosen([...(input.files ?? [])]);
  });
  input.addEventListener("cancel", () => input.remove());
  document.body.append(input);
  input.click();
}

async function readLayouts(
  files: readonly File[],
): Promise<{ layouts: PageLayout[]; isChained: boolean }> {
  const records = (await ImportLayoutsAction.readFiles(files)).map(
    (text): LayoutFile => JSON.parse(text),
  );
  const infos = records.flatMap((record) => qem.resources.ResourceInfo.fromObjects(record.layouts));
  const layouts = await Promise.all(
    infos.map((info) => {
      if (
        !(info instanceof qem.resources.CustomPageLayoutInfo) ||
        info.getSize().isEmpty() ||
        typeof info.getUri() !== "string"
      ) {
        throw new nuvel.TypeError(`No layout: ${info.getUri()}`);
      }
      return info.loadResource();
    }),
  );
  return { layouts, isChained: records.some((record) => record.chained === true) };
}

function applyChain(editor: Editor, layouts: readonly PageLayout[]): void {
  const pages = editor.getComposition()?.getPages() ?? [];
  if (layouts.length !== pages.length)
    showFailureToast(`${KEY}.chained.badLength.message`, layouts.length, pages.length);
  const fitted = layouts.slice(0, pages.length).map((layout, i) => {
    const size = pages[i].getSize();
    // A cover's layout is fitted to the spine when it is applied.
    const fits = pages[i].isCover()
      ? layout.getSize().getHeight() === size.getHeight()
      : layout.getSize().equals(size);
    return fits ? layout : layout.resizeTo(createLayoutUri(), size);
  });
  editor.doCommand(new ReplaceLayoutsCommand(pages, fitted));
  const resized = fitted.filter((layout, i) => layout !== layouts[i]).length;
  if (resized > 0) showToast(`${KEY}.chained.resized.message`, resized);
}

/** Reads layout files into the user's own package, or onto all pages when a file holds a chain. */
export class ImportLayoutsAction extends RuledAction {
  constructor(private readonly list: LayoutList) {
    super("importLayouts", {
      isVisible: () =>
        list.getEditor()?.isLayoutExportActive() === true && list.getCustomPackage() !== null,
      isEnabled: () => true,
      run: () => chooseFiles((files) => this.importFiles(files).done()),
    });
  }

  static readFiles(files: readonly File[]): Promise<string[]> {
    return Promise.all(files.map((file) => file.text()));
  }

  /** Resolves whether to resize; with null for not importing at all. */
  static openConfirmResizeDialog(): Promise<boolean | null> {
    return askQuestion(`${KEY}.resize`, "qem-composer-layoutlist-import-resize", [
      ["qem.composer.button.cancel", "left", null],
      [`${KEY}.resize.btn.resize`, "qem-composer-layoutlist-import-resize main", true],
      [`${KEY}.resize.btn.noresize`, "qem-composer-layoutlist-import-noresize", false],
    ]);
  }

  /** Resolves with the layouts to import, having asked about those that fit no page. */
  static async resizeLayouts(
    layouts: readonly PageLayout[],
    editor: Editor,
  ): Promise<readonly PageLayout[]> {
    const known = new Set(
      editor
        .getComposition()
        ?.getPages()
        .map((page) => String(page.getSize())),
    );
    const isKnown = (layout: PageLayout) => known.has(String(layout.getSize()));
    const size = editor.getSelectedPage()?.getPage().getSize();
    if (!size || layouts.every(isKnown)) return layouts;
    const resizes = await ImportLayoutsAction.openConfirmResizeDialog();
    if (resizes === null) return [];
    return layouts.map((layout) =>
      resizes && !isKnown(layout) ? layout.resizeTo(createLayoutUri(), size) : layout,
    );
  }

  async importFiles(files: readonly File[]): Promise<void> {
    if (this.list.isDestroyed()) return;
    const [editor, custom] = [this.list.getEditor(), this.list.getCustomPackage()];
    const content = await readLayouts(files).catch((error) => {
      console.warn("Unable to read the layout files:", error);
      showFailureToast(`${KEY}.damaged.message`);
    });
    if (!content || !custom || !editor || editor.isDestroyed()) return;
    if (!content.isChained) {
      for (const layout of await ImportLayoutsAction.resizeLayouts(content.layouts, editor))
        custom.addPageLayout(layout);
    } else if (files.length > 1) {
      showFailureToast(`${KEY}.chained.tooManyJsons.message`);
    } else {
      applyChain(editor, content.layouts);
    }
  }
}
