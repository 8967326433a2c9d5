import { layouter, type ViewPage } from "../../composition";
import type { PictureList } from "../../media";
import { PictureConsumerAction } from "../../media/actions";
import { type EditablePicture, EditablePictureWrapper } from "../../picedit";
import {
  ChangeEditablePictureCommand,
  UsePictureAsBackgroundOnAllPagesCommand,
  UsePictureAsBackgroundOnDoublePageCommand,
  UsePictureAsBackgroundOnSinglePageCommand,
} from "../commands";
import type { Editor } from "../editor/editor";
import { RuledAction } from "./ruled-action";

type Picture = nuvel.io.Picture;

/** A copy for a picture editor to work on. What is written into it reaches the picture as a command. */
function wrap(
  editor: Editor,
  picture: EditablePicture,
  subscribe: "add" | "addOnce",
): EditablePicture {
  const wrapper = new EditablePictureWrapper(picture);
  wrapper
    .onEditablePictureChanged()
    [subscribe](
      () =>
        editor.doWhenIdle(() =>
          editor.doCommand(new ChangeEditablePictureCommand(picture, wrapper)),
        ),
      editor,
    );
  return wrapper;
}

/** Asks the host to open its picture editor. */
export class EditPictureAction extends RuledAction {
  constructor(private readonly editor: Editor) {
    super("editPicture", {
      isEnabled: () => editor.getEditablePicture()?.isCropAllowed() ?? false,
      run: () => editor.finishPendingCommands(),
    });
  }

  protected override getSubject(): EditablePicture | null {
    const picture = this.editor.getEditablePicture();
    return picture && wrap(this.editor, picture, "add");
  }
}

export class SetupPictureEditorAction extends RuledAction {
  constructor(editor: Editor) {
    super("editPicture", {
      isEnabled: () => editor.getEditablePicture() !== null,
      run() {
        const pictureEditor = editor.getPictureEditor();
        if (!pictureEditor) throw new nuvel.IllegalStateError("No PictureEditor defined");
        pictureEditor.setup(
          wrap(editor, editor.getEditablePicture() as EditablePicture, "addOnce"),
        );
      },
    });
  }
}

/** What a picture list offers to do with its one selected picture. */
export abstract class UsePictureAsBackgroundAction extends PictureConsumerAction {
  constructor(
    protected readonly editor: Editor,
    name: string,
  ) {
    super(nuvel.message(`qem.composer.actions.${name}`));
  }

  protected abstract createCommand(picture: Picture, viewPage: ViewPage): nuvel.Command;

  protected suits(_viewPage: ViewPage): boolean {
    return true;
  }

  private findTarget(pictures: readonly Picture[]): ViewPage | null {
    const { editor } = this;
    if (pictures.length !== 1 || editor.isDestroyed() || !editor.canApplyPictures(pictures))
      return null;
    const viewPage = editor.getSelectedPage();
    // A grid would lay the background out as one of its cells.
    const isAllowed =
      viewPage?.getPage().isSetBackgroundAllowed() && !layouter.getPageLayouter(viewPage.getPage());
    return viewPage && isAllowed && this.suits(viewPage) ? viewPage : null;
  }

  override updateWithPictureList(entry: nuvel.ui.Action, list: PictureList<unknown>): void {
    entry.setName(this.getName()).setEnabled(this.findTarget(list.getSelectedPictures()) !== null);
  }

  override executeWithPictureList(list: PictureList<unknown>): void {
    const pictures = list.getSelectedPictures();
    const viewPage = this.findTarget(pictures);
    if (viewPage) this.editor.doCommand(this.createCommand(pictures[0], viewPage));
  }
}

export class UsePictureAsBackgroundOnSinglePageAction extends UsePictureAsBackgroundAction {
  constructor(editor: Editor) {
    super(editor, "useAsPageBackground");
  }

  protected override createCommand(picture: Picture, viewPage: ViewPage): nuvel.Command {
    return new UsePictureAsBackgroundOnSinglePageCommand(this.editor, picture, viewPage.getPage());
  }
}

export class UsePictureAsBackgroundOnDoublePageAction extends UsePictureAsBackgroundAction {
  constructor(editor: Editor) {
    super(editor, "useAsViewBackground");
  }

  protected override suits(viewPage: ViewPage): boolean {
    return viewPage.getView().countPages() > 1;
  }

  protected override createCommand(picture: Picture, viewPage: ViewPage): nuvel.Command {
    return new UsePictureAsBackgroundOnDoublePageCommand(this.editor, picture, viewPage);
  }
}

export class UsePictureAsBackgroundOnAllPagesAction extends UsePictureAsBackgroundAction {
  constructor(editor: Editor) {
    super(editor, "useAsProductBackground");
  }

  protected override suits(viewPage: ViewPage): boolean {
    return (
      viewPage.getPage().isAddPictureAllowed() &&
      viewPage.getView().getComposition().getPageCount() > 1
    );
  }

  protected override createCommand(picture: Picture): nuvel.Command {
    return new UsePictureAsBackgroundOnAllPagesCommand(this.editor, picture);
  }
}
