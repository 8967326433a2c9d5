import type { DragContext } from "@/nuvel/ui/drag/drag-context";
import { type Page, PictureElement, type ViewPage } from "../../composition";
import {
  AddClipartCommand,
  AddEmptyPictureCommand,
  ApplyDecoEffectCommand,
  SetBackgroundCommand,
  SetPictureCommand,
  SwapPicturesCommand,
  takesPictures,
} from "../commands";
import type { Editor } from "./editor";

type Picture = nuvel.io.Picture;
type Drag = nuvel.ui.events.DragEvent;

function readDrag(event: Drag) {
  const context = event.getDragContext() as DragContext;
  const picture = context.getData<Picture>("qem.picture");
  return {
    context,
    pictures: context.getData<readonly Picture[]>("qem.pictures") ?? (picture && [picture]),
    source: context.getData<PictureElement>("qem.composition.element"),
    layout: context.getData<qem.resources.PageLayoutInfo>("qem.pageLayoutInfo"),
    clipart: context.getData<qem.resources.ClipartInfo>("qem.clipartInfo"),
    decoEffect: context.getData<qem.resources.DecoEffectInfo>("qem.decoEffectGroupInfo"),
    background: context.getData<qem.resources.BackgroundInfo>("qem.backgroundInfo"),
  };
}

/** Only another background replaces a background picture: anything else is meant for the page. */
function takesPicture(element: PictureElement, source?: PictureElement): boolean {
  return (
    element.isSetPictureAllowed() && (!element.isBackground() || source?.isBackground() === true)
  );
}

/** Takes the pictures, files and design resources that are dragged onto the editor. */
export class DropTarget {
  constructor(private readonly editor: Editor) {
    editor.onDragOver().add((event) => {
      if (this.accepts(event)) readDrag(event).context.accept();
    });
    editor.onDragDrop().add((event) => {
      const isTaken = this.dropOnElement(event) || this.dropOnPage(event);
      readDrag(event).context.complete(isTaken ? undefined : nuvel.ui.TransferMode.NONE);
    });
  }

  private findPictureElement(event: Drag): PictureElement | undefined {
    const elements = this.editor.getView()?.getElementsAt(this.editor.locate(event));
    return elements?.find((element) => element instanceof PictureElement);
  }

  private accepts(event: Drag): boolean {
    const { context, pictures, source, layout, clipart, decoEffect, background } = readDrag(event);
    const element = this.findPictureElement(event);
    if (element && element === source) return false;
    const hasPictures = Boolean(pictures) || context.hasFiles();
    if (element && hasPictures && takesPicture(element, source)) return true;
    const viewPage = this.editor.findViewPage(event);
    if (!viewPage) return false;
    const page = viewPage.getPage();
    if (hasPictures) return takesPictures(page) && !context.getData("qem.hasSourcePicture");
    if (layout) return page.isApplyLayoutAllowed() && viewPage.isApplyLayoutAllowed(layout);
    if (clipart) return page.isAddClipartAllowed();
    if (decoEffect) return page.isAddPictureAllowed();
    return background !== undefined && page.isSetBackgroundAllowed();
  }

  /** Those of a list are there at once, files have to be read. Both wait for a command that is still loading. */
  private takePictures(
    { context, pictures }: ReturnType<typeof readDrag>,
    page: Page,
    proceed: (pictures: readonly Picture[], page: Page) => void,
  ): void {
    if (pictures && !this.editor.isBusy()) {
      proceed(pictures, page);
      return;
    }
    const loading = pictures
      ? Promise.resolve(pictures)
      : qem.io.fileSystem.createPictures(context.getFiles());
    this.editor.afterLoading(loading, page, proceed);
  }

  private dropOnElement(event: Drag): boolean {
    const { editor } = this;
    const drag = readDrag(event);
    const { context, pictures, source, decoEffect } = drag;
    const element = this.findPictureElement(event);
    const page = element?.getPage();
    if (!element || !page) return false;
    // The page may be another object by the time that a load is done.
    const index = page.getElements().indexOf(element);
    const findAgain = (current: Page) => {
      const found = current === page ? element : current.getElements()[index];
      return found instanceof PictureElement &&
        found.getPage() === current &&
        found.getId() === element.getId()
        ? found
        : null;
    };

    if ((pictures ?? context.getFiles()).length === 1 && takesPicture(element, source)) {
      if (source?.isSetPictureAllowed() && event.getModifiers() === 0) {
        editor.doCommand(new SwapPicturesCommand(editor, source, element));
      } else {
        this.takePictures(drag, page, ([loaded], current) => {
          const target = findAgain(current);
          if (!loaded) return;
          if (target) {
            editor.doCommand(new SetPictureCommand(editor, target, loaded));
            editor.selectResult([target]);
          } else {
            editor.applyPictures([loaded]);
          }
        });
      }
      return true;
    }
    if (!decoEffect || !editor.isApplyDecoEffectAllowed([element])) return false;
    editor.afterLoading(decoEffect.loadResource(), page, (group, current) => {
      const target = findAgain(current);
      if (target) editor.doCommand(new ApplyDecoEffectCommand(editor, target, group));
    });
    return true;
  }

  private dropOnPage(event: Drag): boolean {
    const { editor } = this;
    const drag = readDrag(event);
    const { context, pictures, layout, clipart, decoEffect, background } = drag;
    const viewPage: ViewPage | null = editor.findViewPage(event);
    if (!viewPage) return false;
    const page = viewPage.getPage();
    const position = editor.locate(event).sub(new nuvel.Point(viewPage.getX(), viewPage.getY()));
    editor.setSelectedPage(viewPage);
    if (pictures || context.hasFiles()) {
      const offset = context.getData<nuvel.Point>("qem.picture.offset");
      const size = context.getData<nuvel.Dimension>("qem.picture.size");
      this.takePictures(drag, page, (loaded, current) => {
        if (loaded.length > 0) editor.dropPicturesOnPage(loaded, current, position, offset, size);
      });
    } else if (decoEffect) {
      editor.afterLoading(decoEffect.loadResource(), page, (group, current) =>
        editor.doCommandWithAutoLayout(
          new AddEmptyPictureCommand(editor, current, position, null, group),
        ),
      );
    } else if (layout && page.isApplyLayoutAllowed()) {
      editor.applyLayout(layout, page);
    } else if (clipart && page.isAddClipartAllowed()) {
      const size = context
        .getData<nuvel.Dimension>("qem.thumbnail.size")
        ?.scale(1 / editor.getZoom());
      editor.afterLoading(clipart.loadResource(), page, (loaded, current) =>
        editor.doCommand(new AddClipartCommand(editor, loaded, current, position, size)),
      );
    } else if (background && page.isSetBackgroundAllowed()) {
      editor.afterLoading(background.loadResource(), page, (_, current) =>
        editor.doCommand(new SetBackgroundCommand(editor, current, background.getUri())),
      );
    } else {
      return false;
    }
    return true;
  }
}
