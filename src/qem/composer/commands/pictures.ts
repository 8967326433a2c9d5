import type { Element, Page, PictureElement } from "../../composition";
import { takePlaces } from "../../composition/page/layouts";
import {
  copyEdits,
  type EditablePicture,
  EditablePictureWrapper,
} from "../../picedit/editor/editable-picture";
import { showFailureToast, showToast } from "../dialogs";
import type { Editor } from "../editor/editor";
import { loadFittingLayout, needsFittingLayout } from "./fitting-layout";
import { ChangeElementsCommand, getPagesOf, PagesCommand } from "./pages-command";

type Picture = nuvel.io.Picture;
type Group = qem.resources.DecoEffectGroup;
/** Which pages take which pictures. */
type Shares = ReadonlyMap<Page, readonly Picture[]>;

export class SetPictureCommand extends ChangeElementsCommand<PictureElement> {
  constructor(_editor: Editor, element: PictureElement, picture: Picture | null) {
    super([element], () => {
      if (picture?.getId() !== element.getPicture()?.getId()) element.setFilters([]);
      element.setPicture(picture);
    });
  }
}

export class SwapPicturesCommand extends PagesCommand {
  constructor(
    _editor: Editor,
    private readonly first: PictureElement,
    private readonly second: PictureElement,
  ) {
    super(getPagesOf([first, second]));
  }

  protected override change(): void {
    const formerFirst = this.first.clone();
    this.first.copyContent(this.second);
    this.second.copyContent(formerFirst);
    // The copy would go on listening to its picture.
    formerFirst.setPicture(null);
  }
}

export class ApplyPicturesCommand extends PagesCommand {
  private filled: Element[] = [];

  constructor(
    private readonly editor: Editor,
    protected readonly page: Page,
    protected readonly pictures: readonly Picture[],
    private readonly shares: Shares = new Map([[page, pictures]]),
  ) {
    super([...shares.keys()]);
  }

  override hasEffect(): boolean {
    return this.pictures.length > 0 && this.pages.some(takesPictures);
  }

  protected override change(): void {
    const shares = [...this.shares];
    this.filled = shares.flatMap(([page, pictures]) => this.place(page, pictures));
    if (this.pictures.length > 1 && shares.some(([page]) => page !== this.page)) {
      const names = shares.map(([page]) => page.getViewPage()?.getView().getCaption());
      const ends = [...new Set([names[0], names.at(-1)])].join(" – ");
      showToast("qem.composer.picturesSpread", ends);
    }
    const left = this.pictures.length - shares.flatMap(([, pictures]) => pictures).length;
    if (left > 0) showFailureToast("qem.composer.picturesLeft", left);
  }

  protected place(page: Page, pictures: readonly Picture[]): readonly PictureElement[] {
    return page.applyPictures(pictures);
  }

  /** Turns to the first page that has got any, where this one was full. */
  protected override showResult(): void {
    const { editor, filled } = this;
    if (editor.isDestroyed()) return;
    const pages = getPagesOf(filled);
    const page = pages.includes(this.page) ? this.page : pages[0];
    const viewPage = page?.getViewPage(editor.getView()) ?? page?.getViewPage();
    // Whoever has turned the page while its layout was loading isn't turned back.
    if (viewPage && page !== this.page) editor.setView(viewPage.getView());
    editor.selectResult(
      filled.filter(
        (each) =>
          each.getPage() === page &&
          (each.isMoveAllowed() || each.isResizeAllowed() || each.isRotateAllowed()),
      ),
    );
  }
}

/** Puts the page's photos and new ones together into the places of a layout, of which nothing else is taken. */
class FitPicturesCommand extends ApplyPicturesCommand {
  private layout: qem.resources.PageLayout | null = null;

  protected override async load(): Promise<void> {
    this.layout = await loadFittingLayout(this.page, this.pictures).catch((error) => {
      console.warn("Unable to load a layout for the photos:", error);
      return null;
    });
  }

  protected override place(page: Page, pictures: readonly Picture[]) {
    return this.layout ? takePlaces(page, this.layout, pictures) : super.place(page, pictures);
  }
}

/**
 * On one page photos that belong together would lie on top of each other: each goes to the next free frame. Just as many
 * as a calendar's months lack are for these, and not for the cover. Undefined without any free frame.
 */
function sharePictures(page: Page, pictures: readonly Picture[]): Shares | undefined {
  const composition = page.getComposition();
  const all = composition?.getPages() ?? [];
  const pages = all.length > 1 ? all : [];
  const start = pages.indexOf(page);
  const open = [...pages.slice(start), ...pages.slice(0, start)].filter((each) =>
    each.hasEmptyPictureElements(),
  );
  const months = pages.filter((each) => each.isMonth());
  const lacking = months.flatMap((each) => each.getEmptyPictureElements()).length;
  const free = lacking === pictures.length ? months : open;
  if (free.length === 0) return undefined;
  const waiting = [...pictures];
  const shares = free.map(
    (each) => [each, waiting.splice(0, each.getEmptyPictureElements().length)] as const,
  );
  return new Map(shares.filter(([, share]) => share.length > 0));
}

/** Cameras give the same names again, but not at the same time. */
const isSamePhoto = (photo: Picture, other: Picture | null) =>
  photo.getName() === other?.getName() && photo.getExifDate() === other.getExifDate();

/** Some programs add that a photo isn't turned, others leave it out. */
const getOrientation = (photo: Picture) =>
  photo.getOrientation() || nuvel.io.PictureOrientation.NORMAL;

/**
 * For photos that don't go into the selected frame. Where they need it and may, the page gets a layout that fits; elsewhere
 * they take free frames, a series also those of other pages.
 */
export function createPicturesCommand(
  editor: Editor,
  page: Page,
  pictures: readonly Picture[],
  isSeries: boolean,
): PagesCommand {
  // Photos that were edited in another program, and chosen again, go back into the frames that have lost them.
  const findEdited = (frame: PictureElement) =>
    pictures.find((each) => frame.getError() && isSamePhoto(each, frame.getPicture()));
  const frames = editor.getComposition()?.getPictureElements().filter(findEdited) ?? [];
  if (new Set(frames.map(findEdited)).size === pictures.length)
    return new ChangeElementsCommand(frames, (frame) => {
      const [edited, former] = [findEdited(frame)!, frame.getPicture()!];
      const isTurned = getOrientation(edited) !== getOrientation(former);
      // A photo that was only brightened stays cropped as the customer wants it.
      frame.setPicture(edited, !isTurned && edited.getDimension().equals(former.getDimension()));
    });
  const shares = isSeries ? sharePictures(page, pictures) : undefined;
  if (!shares && needsFittingLayout(page, pictures))
    return new FitPicturesCommand(editor, page, pictures);
  return new ApplyPicturesCommand(editor, page, pictures, shares);
}

export function takesPictures(page: Page): boolean {
  return page.isAddPictureAllowed() || page.hasEmptyPictureElements();
}

export class ApplyDecoEffectCommand extends ChangeElementsCommand<PictureElement> {
  constructor(editor: Editor, element: PictureElement, group: Group | null) {
    super([element], () => {
      element.setDecoEffectGroup(group);
      editor.markPictureElementAsRecentlyUsed(element);
    });
  }
}

export class SpreadOutDecoEffectCommand extends ChangeElementsCommand<PictureElement> {
  constructor(editor: Editor, group: Group) {
    const elements = editor.getComposition()?.getPictureElements() ?? [];
    super(
      elements.filter((element) => !element.isBackground()),
      (element) => element.setDecoEffectGroup(group),
    );
  }
}

export class ChangeEditablePictureCommand extends nuvel.Command {
  private readonly changed: EditablePicture;
  private former: EditablePicture | null = null;

  constructor(
    private readonly picture: EditablePicture,
    changed: EditablePicture,
  ) {
    super("", true);
    // The picture editor goes on working with its copy.
    this.changed = new EditablePictureWrapper(changed);
  }

  override doCommand(): void {
    this.former = new EditablePictureWrapper(this.picture);
    copyEdits(this.changed, this.picture);
  }

  override undoCommand(): void {
    if (this.former) copyEdits(this.former, this.picture);
  }
}
