import type { NgZone } from "@angular/core";
import { StickerElement } from "@/composer/composition/design/StickerElement";
import type { PageElement } from "@/composer/composition/PageElement";
import { PictureElement } from "@/composer/composition/PictureElement";
import { TextElement } from "@/composer/composition/TextElement";
import type { Editor } from "@/composer/editor/Editor";
import type { Signal, Subscription } from "@/zirca/Signal";
import { type CanvasContent, CanvasNews } from "../../shared/canvas/CanvasNews";

/** Tells screen readers what changes on the canvas, until the subscription ends. */
export function tellCanvasNews(
  editor: Editor,
  getPageName: () => string,
  zone: NgZone,
): Subscription {
  const news = zone.runOutsideAngular(
    () => new CanvasNews(() => readCanvas(editor, getPageName())),
  );
  const changes = [
    editor.onSetComposition,
    editor.onSetView,
    editor.onPageChange,
    editor.onPicturesChange,
    editor.onElementSelectionChange,
    editor.onTransactionManagerChange,
  ].map((signal: Signal<unknown>) => signal.subscribe(() => zone.runOutsideAngular(news.update)));
  return {
    unsubscribe() {
      for (const change of changes) change.unsubscribe();
      news.end();
    },
  };
}

function readCanvas(editor: Editor, page: string): CanvasContent | null {
  const design = editor.getComposition();
  if (!design) return null;
  const history = editor.getTransactionManager();
  const selected = editor.getSelectedElements();
  const [first] = selected;
  return {
    page,
    photos: design.getPictureElements().flatMap((element) => element.getPicture()?.getName() ?? []),
    texts: design.getTextElements().length,
    stickers: design.getPageElements(StickerElement).length,
    selected,
    selectedName: selected.length === 1 ? nameElement(selected[0]) : "",
    // The picture turns against its crop.
    photoRotation: first instanceof PictureElement ? -first.getCropRotation() : 0,
    lastStep: history?.getLastStep(),
    canRedo: history?.canRedo() ?? false,
  };
}

function nameElement(element: PageElement): string {
  if (element instanceof PictureElement) {
    const picture = element.getPicture();
    return picture
      ? nuvel.message("app.canvas.photo", picture.getName())
      : nuvel.message("app.canvas.emptyPlace");
  }
  if (element instanceof TextElement) return nuvel.message("app.canvas.text", element.getText());
  return nuvel.message(
    element instanceof StickerElement ? "app.canvas.sticker" : "app.canvas.element",
  );
}
