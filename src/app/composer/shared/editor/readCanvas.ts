import type { CanvasContent } from "../../../shared/canvas/CanvasNews";

export function readCanvas(editor: qem.composer.Editor): CanvasContent | null {
  const design = editor.getComposition();
  if (!design) return null;
  const { ClipartElement, PictureElement } = qem.composition;
  const elements = design.getPages().flatMap((page) => page.getElements());
  const selected = editor.getSelectedElements();
  const [first] = selected;
  return {
    page: design.getPageCount() > 1 ? (editor.getView()?.getCaption() ?? "") : "",
    photos: design.getPictures().map((picture) => picture.getName()),
    texts: design.getTextElements().length,
    stickers: elements.filter((element) => element instanceof ClipartElement).length,
    selected,
    selectedName: selected.length === 1 ? nameElement(selected[0]) : "",
    photoRotation: first instanceof PictureElement ? getTurn(first) : 0,
    lastStep: editor.getLastCommand(),
    canRedo: editor.canRedo(),
  };
}

/** From how the photo stands upright. */
function getTurn(element: qem.composition.PictureElement): number {
  const quarters = nuvel.io.orientationToRotation(element.getPicture()?.getOrientation() ?? 0);
  return element.getContentRotation() - (quarters * Math.PI) / 2;
}

function nameElement(element: qem.composition.Element): string {
  const { ClipartElement, PictureElement, TextElement } = qem.composition;
  if (element instanceof PictureElement) {
    const picture = element.getPicture();
    return picture
      ? nuvel.message("app.canvas.photo", picture.getName())
      : nuvel.message("app.canvas.emptyPlace");
  }
  if (element instanceof TextElement) return nuvel.message("app.canvas.text", element.getText());
  return nuvel.message(
    element instanceof ClipartElement ? "app.canvas.sticker" : "app.canvas.element",
  );
}
