import type { Page } from "../../composition";
import {
  AddClipartCommand,
  SetBackgroundCommand,
  SetBackgroundToAllPagesCommand,
  SpreadOutDecoEffectCommand,
} from "../commands";
import type { Editor } from "../editor/editor";
import type { LayoutList } from "../layouts/layout-list";
import type { BackgroundList, ClipartList, DecoEffectList } from "../lists/decoration-lists";
import type { ResourceList } from "../lists/resource-list";
import { RuledAction } from "./ruled-action";

/** Applies the selected entry of a list to the editor's selected page. */
abstract class ApplyResourceAction<Info extends qem.resources.ResourceInfo> extends RuledAction {
  constructor(
    name: string,
    list: ResourceList<Info>,
    test: (editor: Editor, page: Page) => boolean,
    apply: (info: Info, editor: Editor, page: Page) => Promise<void> | undefined,
  ) {
    // A customer who presses again on a slow line doesn't want it twice.
    const loading = new Set<Info>();
    const findTarget = () => {
      const editor = list.getEditor();
      const page = editor?.getSelectedPage()?.getPage();
      return editor && page && list.getSelectionCount() > 0 ? ([editor, page] as const) : null;
    };
    super(name, {
      isEnabled() {
        const target = findTarget();
        return target !== null && test(...target) && !loading.has(list.getSelectedValue() as Info);
      },
      run: async () => {
        const info = list.getSelectedValue() as Info;
        loading.add(info);
        this.update();
        try {
          await apply(info, ...findTarget()!);
        } finally {
          loading.delete(info);
          this.update();
        }
      },
    });
  }
}

export class SetBackgroundAction extends ApplyResourceAction<qem.resources.BackgroundInfo> {
  constructor(list: BackgroundList) {
    super(
      "setBackground",
      list,
      (_, page) => page.isSetBackgroundAllowed(),
      (info, editor, page) =>
        editor.afterLoading(info.loadResource(), page, (_, current) =>
          editor.doCommand(new SetBackgroundCommand(editor, current, info.getUri())),
        ),
    );
  }
}

export class SetBackgroundToAllPagesAction extends ApplyResourceAction<qem.resources.BackgroundInfo> {
  constructor(list: BackgroundList) {
    super(
      "setBackgroundToAllPages",
      list,
      (editor) => editor.isSetBackgroundAllowed(),
      (info, editor, page) =>
        editor.afterLoading(info.loadResource(), page, () =>
          editor.doCommand(new SetBackgroundToAllPagesCommand(editor, info.getUri())),
        ),
    );
  }
}

export class AddClipartAction extends ApplyResourceAction<qem.resources.ClipartInfo> {
  constructor(list: ClipartList) {
    super(
      "addClipart",
      list,
      (_, page) => page.isAddClipartAllowed(),
      (info, editor, page) => {
        const side = page.getSize().getMinimum() / 4;
        const size = list.getShape(info)?.contain(side, side).getSize();
        return editor.afterLoading(info.loadResource(), page, (clipart, current) =>
          editor.doCommand(new AddClipartCommand(editor, clipart, current, null, size)),
        );
      },
    );
  }
}

function takesDecoEffect(editor: Editor, page: Page): boolean {
  const selection = editor.getSelectedElements();
  return selection.length > 0
    ? editor.isApplyDecoEffectAllowed(selection)
    : page.isAddPictureAllowed();
}

export class ApplyDecoEffectAction extends ApplyResourceAction<qem.resources.DecoEffectInfo> {
  constructor(list: DecoEffectList) {
    super("applyDecoEffect", list, takesDecoEffect, (info, editor, page) =>
      editor.afterLoading(info.loadResource(), page, (group) => {
        // The selection may be another one by now.
        const selected = editor.getSelectedPage()?.getPage() ?? page;
        if (takesDecoEffect(editor, selected)) editor.applyDecoEffect(group);
      }),
    );
  }
}

export class ApplyDecoEffectToAllElementsAction extends ApplyResourceAction<qem.resources.DecoEffectInfo> {
  constructor(list: DecoEffectList) {
    super(
      "applyDecoEffectToAllElements",
      list,
      (editor) => editor.isApplyDecoEffectsAllowed(),
      (info, editor, page) =>
        editor.afterLoading(info.loadResource(), page, (group) => {
          editor.doCommand(new SpreadOutDecoEffectCommand(editor, group));
          editor.markResourceAsRecentlyUsed(info);
        }),
    );
  }
}

export class ApplyLayoutAction extends ApplyResourceAction<qem.resources.PageLayoutInfo> {
  constructor(list: LayoutList) {
    super(
      "applyLayout",
      list,
      (editor, page) => page.isApplyLayoutAllowed() || editor.isLayoutExportActive(),
      (info, editor, page) => editor.applyLayout(info, page),
    );
  }
}

/** Only layouts of the user's own can be deleted. */
export class DeleteLayoutAction extends RuledAction {
  constructor(list: LayoutList) {
    const deleteSelected = async () => {
      const custom = list.getCustomPackage();
      for (const info of list.getSelectedValues()) {
        custom?.deletePageLayout(await info.loadResource());
      }
    };
    super("deleteLayout", {
      isEnabled: () => list.getCustomPackage() !== null && list.getSelectionCount() > 0,
      run: () => deleteSelected().done(),
    });
  }
}
