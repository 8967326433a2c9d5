import { type Element, ElementType, layouter, type Page, PictureElement } from "../../composition";
import { findOnPhotos } from "../../composition/page/companions";
import * as commands from "../commands";
import { showToast } from "../dialogs";
import { CoordsDialog } from "../editor/coords-dialog";
import type { Editor } from "../editor/editor";
import { ExportChainedLayoutAction } from "../layouts/exchange/export-actions";
import { SaveLayoutAction } from "../layouts/exchange/save-layout-action";
import {
  EditPictureAction,
  SetupPictureEditorAction,
  UsePictureAsBackgroundOnAllPagesAction,
  UsePictureAsBackgroundOnDoublePageAction,
  UsePictureAsBackgroundOnSinglePageAction,
} from "./picture-actions";
import { type ActionRules, RedoAction, RuledAction, UndoAction } from "./ruled-action";
import { ChangeTextSizeAction, EditTextAction, writeNewText } from "./text-actions";

const { ChangeElementsCommand } = commands;

/** Millimetres. */
const TEXT_SIZE_STEP = 1;
/** Of the crop zoom's range from 0 to 100. */
const CROP_ZOOM_STEP = 10;
const ORIENTATION = "orientation";

const isPicture = (element: Element) => element instanceof PictureElement;
const isBackground = (element: Element) => isPicture(element) && element.isBackground();
const isCopyable = (element: Element) =>
  !element.isProvided() && element.getType() !== ElementType.SVG;

/** Whether deleting takes only the picture and leaves its frame. */
function staysAsFrame(element: Element): element is PictureElement {
  const page = element.getPage();
  const isInGrid = page !== null && layouter.getPageLayouter(page) !== null;
  return isPicture(element) && (!element.isDeleteAllowed() || (isInGrid && !element.isEmpty()));
}

function canDelete(element: Element): boolean {
  return (
    element.isDeleteAllowed() ||
    (isPicture(element) && !element.isEmpty() && element.isSetPictureAllowed())
  );
}

function isWholeSelection(editor: Editor, test: (element: Element) => boolean): boolean {
  const elements = editor.getSelectedElements();
  return elements.length > 0 && elements.every(test);
}

/** Returns the names and stickers that lay on deleted photos. */
function deleteSelection(editor: Editor): Element[] {
  const elements = editor.getSelectedElements();
  const companions = commands.getPagesOf(elements).flatMap((page) => [...findOnPhotos(page)]);
  const members = elements.map((element) =>
    staysAsFrame(element)
      ? new commands.SetPictureCommand(editor, element, null)
      : new commands.DeleteElementCommand(editor, element),
  );
  editor.doCommandWithAutoLayout(new nuvel.CommandGroup(members, true));
  const left = companions.filter(([element, photo]) => element.getPage() && !photo.getPage());
  // A white name can't be seen on paper, but the next layout may put it on another photo.
  if (left.length > 0) showToast("qem.composer.companionsLeft");
  return left.map(([element]) => element);
}

export class DeleteElementsAction extends RuledAction {
  constructor(editor: Editor) {
    super("deleteElements", {
      isEnabled: () => isWholeSelection(editor, canDelete),
      run() {
        const left = deleteSelection(editor);
        // The next press deletes them, too. On a calendar's month they may be birthdays.
        if (left.length > 0)
          editor.setSelectedElements(left.filter((element) => !element.getPage()?.isMonth()));
      },
    });
  }
}

/** Rules for something that is done with the selected page. */
function onPage(
  editor: Editor,
  test: (page: Page) => boolean,
  run: (page: Page) => unknown,
): ActionRules {
  const getPage = () => editor.getSelectedPage()?.getPage();
  return {
    isEnabled() {
      const page = getPage();
      return page !== undefined && test(page);
    },
    run: () => run(getPage() as Page),
  };
}

/** Rules for a command on the selected photo. */
function onPicture(
  editor: Editor,
  test: (element: PictureElement) => boolean,
  create: (element: PictureElement) => nuvel.Command,
): ActionRules {
  return {
    isEnabled() {
      const element = editor.getEditablePicture();
      return element !== null && test(element);
    },
    run: () => editor.doCommand(create(editor.getEditablePicture() as PictureElement)),
  };
}

export class FlipLayoutAction extends RuledAction {
  constructor(editor: Editor, orientation: nuvel.Orientation) {
    super(
      orientation === nuvel.Orientation.HORIZONTAL ? "flipLayoutHorizontal" : "flipLayoutVertical",
      onPage(
        editor,
        (page) =>
          page.getElements().length > 0 &&
          page.getElements().every((element) => element.isMoveAllowed()),
        (page) => editor.doCommand(new commands.FlipLayoutCommand(page, orientation)),
      ),
    );
  }
}

function getElementRules(editor: Editor): Record<string, ActionRules> {
  const listSelectable = () =>
    (editor.getSelectedPage()?.getPage().getElements() ?? []).filter(
      (each) => each.isSelectable() && each.getType() !== ElementType.SVG && !isBackground(each),
    );
  const getSelectedInOrder = () =>
    [...editor.getSelectedElements()].sort((a, b) => a.getIndex() - b.getIndex());
  const getLowestIndex = (element: Element) =>
    element.getLayer()?.getElements().some(isBackground) ? 1 : 0;
  const canRestack = (isInTheWay: (other: Element, element: Element) => boolean) =>
    isWholeSelection(editor, (element) => element.isMoveAllowed()) &&
    editor.getSelectedElements().some((element) =>
      element
        .getLayer()
        ?.getElements()
        .some(
          (other) =>
            !editor.isSelectedElement(other) && !isBackground(other) && isInTheWay(other, element),
        ),
    );
  return {
    copy: {
      isEnabled: () => isWholeSelection(editor, isCopyable),
      run: () => editor.setClipboard(editor.getSelectedElements()),
    },
    cut: {
      isEnabled: () =>
        isWholeSelection(editor, (element) => isCopyable(element) && canDelete(element)),
      run() {
        editor.getAction("copy").execute();
        deleteSelection(editor);
      },
    },
    paste: onPage(
      editor,
      (page) => editor.getClipboard().some((element) => page.allowsElementType(element.getType())),
      (page) => editor.doCommandWithAutoLayout(new commands.PasteCommand(editor, page)),
    ),
    selectAll: {
      isEnabled: () => listSelectable().length > 0,
      run: () => editor.setSelectedElements(listSelectable()),
    },
    bringElementsToFront: {
      isEnabled: () => canRestack((other, element) => other.getIndex() > element.getIndex()),
      run: () =>
        editor.doCommand(
          new ChangeElementsCommand(getSelectedInOrder(), (element) => element.bringToFront()),
        ),
    },
    sendElementsToBack: {
      isEnabled: () => canRestack((other, element) => other.getIndex() < element.getIndex()),
      run: () =>
        editor.doCommand(
          new ChangeElementsCommand(getSelectedInOrder().reverse(), (element) =>
            element.getLayer()?.insertElement(element, getLowestIndex(element)),
          ),
        ),
    },
    addText: onPage(
      editor,
      (page) => page.isAddTextAllowed(),
      (page) => editor.isBusy() || writeNewText(editor, page),
    ),
    addEmptyPicture: onPage(
      editor,
      (page) => page.isAddPictureAllowed(),
      (page) => {
        const selected = editor.getSelectedElement();
        const group = selected && isPicture(selected) ? selected.getDecoEffectGroup() : null;
        editor.doCommandWithAutoLayout(
          new commands.AddEmptyPictureCommand(editor, page, null, null, group),
        );
      },
    ),
    mirror: {
      isEnabled: () =>
        isWholeSelection(editor, (element) =>
          isPicture(element) ? element.isTurnAllowed() : element.getType() === ElementType.CLIPART,
        ),
      run: () =>
        editor.doCommand(
          new ChangeElementsCommand(editor.getSelectedElements(), (element) => element.mirror()),
        ),
    },
    toggleElementMaximization: {
      isEnabled: () =>
        isWholeSelection(
          editor,
          (element) => isPicture(element) && element.isMoveAllowed() && element.isResizeAllowed(),
        ),
      isDown: () => editor.getSelectedElement()?.isMaximized() ?? false,
      run: () =>
        editor.doCommand(
          new ChangeElementsCommand(editor.getSelectedElements().slice(-1), (element) => {
            if (element.isMaximized()) element.unmaximize();
            else element.maximize();
            element.placeByHand();
          }),
        ),
    },
    openCoordsDialog: {
      isEnabled: () => editor.getSelectedElement() !== null,
      run: () => CoordsDialog.openFor(editor),
    },
  };
}

function getPictureRules(editor: Editor): Record<string, ActionRules> {
  const changing = (change: (element: PictureElement) => void) => (element: PictureElement) =>
    new ChangeElementsCommand([element], change);
  const turn = (quarters: number) =>
    onPicture(
      editor,
      (element) => element.isTurnAllowed(),
      changing((element) => {
        // The mirror is applied after the turn, and reverses how it looks.
        const turned =
          Math.round(element.getContentRotation() / (Math.PI / 2)) +
          (element.isMirrored() ? -quarters : quarters);
        element.setContentRotation((((turned + 4) % 4) * Math.PI) / 2);
        element.setCropping(null);
      }),
    );
  const zoom = (step: number) =>
    onPicture(
      editor,
      (element) =>
        element.isCropAllowed() && Math.round(element.getCropZoom()) !== (step > 0 ? 100 : 0),
      changing((element) =>
        element.setCropZoom(nuvel.math.clamp(element.getCropZoom() + step, 0, 100)),
      ),
    );
  const getGroup = () => {
    const element = editor.getSelectedElement();
    return element && isPicture(element) ? element.getDecoEffectGroupId() : null;
  };
  return {
    turnLeft: turn(-1),
    turnRight: turn(1),
    cropZoomIn: zoom(CROP_ZOOM_STEP),
    cropZoomOut: zoom(-CROP_ZOOM_STEP),
    toggleImageEnhancement: {
      ...onPicture(
        editor,
        () => true,
        changing((element) => element.setImageEnhancement(!element.isImageEnhancement())),
      ),
      isDown: () => editor.getEditablePicture()?.isImageEnhancement() ?? false,
    },
    removeDecoEffects: {
      isEnabled: () =>
        editor.isApplyDecoEffectAllowed(editor.getSelectedElements()) &&
        editor.getSelectedElements().some((each) => isPicture(each) && each.getDecoEffectGroupId()),
      run: () => editor.applyDecoEffect(null),
    },
    spreadOutDecoEffect: {
      isEnabled: () => getGroup() !== null && editor.isApplyDecoEffectsAllowed(),
      run: () =>
        editor.afterLoading(
          qem.resources.resources.loadDecoEffectGroup(getGroup() as string),
          editor.getSelectedElement()?.getPage() as Page,
          (group) => editor.doCommand(new commands.SpreadOutDecoEffectCommand(editor, group)),
        ),
    },
    setupEditablePicturePreview: {
      isEnabled: () => editor.getEditablePicture() !== null,
      run: () => editor.getPicturePreview()?.setup(editor.getEditablePicture()),
    },
  };
}

function getBackgroundRules(editor: Editor): Record<string, ActionRules> {
  const hasSeveralPages = () => (editor.getComposition()?.getPageCount() ?? 0) > 1;
  const hasBackground = (page: Page) =>
    page.isSetBackgroundAllowed() && (page.getBackground() ?? page.getBackgroundPicture()) !== null;
  const canBecomeBackground = (element: PictureElement) =>
    (element.isBackground() || element.isMoveAllowed()) &&
    (element.getPage()?.isSetBackgroundAllowed() ?? false);
  return {
    useAsPageBackground: onPicture(
      editor,
      (element) => !element.isBackground() && canBecomeBackground(element),
      (element) => new commands.UseAsPageBackgroundCommand(editor, element),
    ),
    useAsViewBackground: {
      ...onPicture(
        editor,
        (element) => canBecomeBackground(element) && editor.getView()!.countPages() > 1,
        (element) => new commands.UseAsViewBackgroundCommand(editor.getView()!, element),
      ),
      isVisible: () =>
        editor
          .getComposition()
          ?.getViews()
          .some((view) => view.countPages() > 1) ?? false,
    },
    useAsProductBackground: {
      ...onPicture(
        editor,
        canBecomeBackground,
        (element) => new commands.UseAsProductBackgroundCommand(element.getComposition()!, element),
      ),
      isVisible: hasSeveralPages,
    },
    unsetBackground: onPage(
      editor,
      (page) => page.isSetBackgroundAllowed() && page.getBackgroundPicture() !== null,
      (page) => editor.doCommand(new commands.UnsetBackgroundCommand(editor, page)),
    ),
    clearBackground: onPage(editor, hasBackground, (page) =>
      editor.doCommand(new commands.ClearBackgroundCommand(page)),
    ),
    applyBackgroundToAllPages: {
      ...onPage(
        editor,
        (page) => page.isSetBackgroundAllowed(),
        (page) => editor.doCommand(new commands.ApplyBackgroundToAllPagesCommand(editor, page)),
      ),
      isVisible: hasSeveralPages,
    },
  };
}

function getProductRules(editor: Editor): Record<string, ActionRules> {
  const onInnerView = (
    Command: typeof commands.InsertViewCommand | typeof commands.DeleteViewCommand,
  ): ActionRules => ({
    isVisible: () => editor.getComposition()?.isRemoveViewAllowed() ?? false,
    isEnabled: () => editor.getView()?.isInner() ?? false,
    run: () => editor.doCommand(new Command(editor.getCartItem()!, editor.getView()!)),
  });
  const findOtherOrientation = () => {
    const item = editor.getCartItem();
    const values = item?.hasOption(ORIENTATION) ? item.getValidOptionValues(ORIENTATION) : [];
    return values
      .map((value) => value.getId())
      .find((id) => id !== item?.getOptions()[ORIENTATION]);
  };
  return {
    clearPage: onPage(
      editor,
      (page) =>
        !page.isEmpty() ||
        page
          .getElements()
          .some((element) => element.getType() !== ElementType.SVG && element.isDeleteAllowed()),
      (page) => editor.doCommand(new commands.ClearPageCommand(page)),
    ),
    insertView: onInnerView(commands.InsertViewCommand),
    deleteView: onInnerView(commands.DeleteViewCommand),
    movePages: {
      isVisible() {
        const composition = editor.getComposition();
        // A calendar's months are part of its pages, and would move with them.
        return (
          composition !== null &&
          !composition.isCalendar() &&
          composition.getViews().filter((view) => view.isInner()).length > 1
        );
      },
      isEnabled: () => true,
      run: () => editor.finishPendingCommands(),
    },
    changeOptions: {
      isEnabled: () => Object.keys(editor.getCartItem()?.getOptions() ?? {}).length > 0,
      run: () => editor.onShowOptions().trigger(editor.getCartItem()!.clone()),
    },
    toggleOrientation: {
      isVisible: () => findOtherOrientation() !== undefined,
      isEnabled: () => true,
      run: () =>
        editor.changeOptions({
          ...editor.getCartItem()?.getOptions(),
          [ORIENTATION]: findOtherOrientation()!,
        }),
    },
  };
}

/** The editor's actions by the names under which toolbars, menus and keys reach them. */
export function createActions(editor: Editor): Record<string, nuvel.ui.Action> {
  const rules = {
    ...getElementRules(editor),
    ...getPictureRules(editor),
    ...getBackgroundRules(editor),
    ...getProductRules(editor),
  };
  const actions = Object.fromEntries(
    Object.entries(rules).map(([name, each]) => [name, new RuledAction(name, each)]),
  );
  return {
    ...actions,
    unsetBackgroundAction: actions["unsetBackground"],
    undo: new UndoAction(editor),
    redo: new RedoAction(editor),
    deleteElements: new DeleteElementsAction(editor),
    editText: new EditTextAction(editor),
    increaseTextSize: new ChangeTextSizeAction(editor, TEXT_SIZE_STEP),
    decreaseTextSize: new ChangeTextSizeAction(editor, -TEXT_SIZE_STEP),
    editPicture: new EditPictureAction(editor),
    setupPictureEditor: new SetupPictureEditorAction(editor),
    flipLayoutHorizontal: new FlipLayoutAction(editor, nuvel.Orientation.HORIZONTAL),
    flipLayoutVertical: new FlipLayoutAction(editor, nuvel.Orientation.VERTICAL),
    saveLayout: new SaveLayoutAction(editor),
    exportChainedLayout: new ExportChainedLayoutAction(editor),
    usePictureAsBackgroundOnSinglePage: new UsePictureAsBackgroundOnSinglePageAction(editor),
    usePictureAsBackgroundOnDoublePage: new UsePictureAsBackgroundOnDoublePageAction(editor),
    usePictureAsBackgroundOnAllPages: new UsePictureAsBackgroundOnAllPagesAction(editor),
  };
}
