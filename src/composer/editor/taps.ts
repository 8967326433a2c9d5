import type { SceneTapEvent } from "@/duvane/scene/events";
import type { Signal } from "@/zirca/Signal";
import type { Page } from "../composition/Page";
import type { PageElement } from "../composition/PageElement";
import { PictureElement } from "../composition/PictureElement";
import { TextElement } from "../composition/TextElement";
import type { PageElementNode } from "../rendering/page/PageElementNode";
import type { PageNode } from "../rendering/page/PageNode";
import type { ElementErrorEvent, SceneInteractor } from "../rendering/SceneInteractor";
import type { Editor } from "./Editor";

const MAIN_BUTTON = 0;
const RIGHT_BUTTON = 2;

/** Lets the taps that the nodes report select, zoom and ask for pictures and texts. */
export function connectTaps(editor: Editor, interactor: SceneInteractor): void {
  const connect = <Value>(source: Signal<Value>, handle: (editor: Editor, value: Value) => void) =>
    source.connect((value) => editor.context.runNoticed(() => handle(editor, value)));

  connect(interactor.onPageElementNodeTap, handleElementTap);
  connect(interactor.onPageElementNodeDoubleTap, handleElementDoubleTap);
  connect(interactor.onPageNodeTap, handlePageTap);
  connect(interactor.onPageNodeDoubleTap, handlePageDoubleTap);
  connect(interactor.onWorkspaceNodeTap, handleWorkspaceTap);
  connect(interactor.onWorkspaceNodeDoubleTap, handleWorkspaceDoubleTap);
  connect(interactor.onSelectPicture, handleSelectPicture);
  connect(interactor.onElementError, handleElementError);
  interactor.onEditText.connect((element) => editor.onEditText.emit(element));
}

function getElement(tap: SceneTapEvent): PageElement {
  return (tap.getNode() as PageElementNode).getPageElement();
}

/** Null for a page of a view that is fading out. */
function getPage(editor: Editor, tap: SceneTapEvent): Page | null {
  const node = tap.getNode() as PageNode;
  return node.getViewNode() === editor.getViewNode() ? node.getPage() : null;
}

function handleElementTap(editor: Editor, tap: SceneTapEvent): void {
  const element = getElement(tap);
  const config = editor.getConfig();
  tap.stopPropagation();
  // A key may have removed it since the press.
  if (!element.isOnPage()) return;
  if (tap.getButton() === RIGHT_BUTTON) {
    if (!editor.isElementSelected(element)) editor.setSelectedElement(element);
    editor.onElementContextMenu.emit(tap.getPosition());
    return;
  }

  editor.onPageElementTap.emit(element);
  if (element instanceof PictureElement) editor.onPictureElementTap.emit(element);
  else if (element instanceof TextElement) editor.onTextElementTap.emit(element);

  if (config.selection) {
    if (!tap.isCtrlPressed()) editor.setSelectedElement(element);
    else if (editor.isElementSelected(element)) editor.deselectElement(element);
    else editor.selectElement(element);
  } else if (element instanceof PictureElement) {
    if (config.pictureSelection) editor.sceneInteractor.onSelectPicture.emit(element);
  } else if (element instanceof TextElement) {
    editor.sceneInteractor.onEditText.emit(element);
  }
  editor.selection.syncPages();
}

function handleElementDoubleTap(editor: Editor, tap: SceneTapEvent): void {
  if (tap.getButton() !== MAIN_BUTTON) return;
  const element = getElement(tap);
  editor.onPageElementDoubleTap.emit(element);
  if (element instanceof PictureElement) editor.onPictureElementDoubleTap.emit(element);
  else if (element instanceof TextElement) editor.onTextElementDoubleTap.emit(element);
  toggleZoom(editor, () => editor.zoomToElement(element, true));
  tap.stopPropagation();
}

function handlePageTap(editor: Editor, tap: SceneTapEvent): void {
  const page = getPage(editor, tap);
  if (page === null) return;
  const config = editor.getConfig();
  if (config.selection) editor.clearSelectedElements();
  if (config.pageSelection) {
    if (!tap.isCtrlPressed()) editor.setSelectedPage(page);
    else if (editor.isPageSelected(page)) editor.deselectPage(page);
    else editor.selectPage(page);
  }
  tap.stopPropagation();
}

function handlePageDoubleTap(editor: Editor, tap: SceneTapEvent): void {
  const page = getPage(editor, tap);
  if (page === null) return;
  toggleZoom(editor, () => editor.zoomToPage(page, true));
  tap.stopPropagation();
}

function handleWorkspaceTap(editor: Editor, tap: SceneTapEvent): void {
  const config = editor.getConfig();
  if (!tap.isCtrlPressed()) {
    if (config.selection) editor.clearSelectedElements();
    if (config.pageSelection) editor.clearSelectedPages();
  }
  tap.stopPropagation();
}

function handleWorkspaceDoubleTap(editor: Editor, tap: SceneTapEvent): void {
  if (editor.getConfig().doubleTapZoom) editor.setZoom(0, true);
  tap.stopPropagation();
}

/** Zooms in, or out to the whole view when zooming in changes nothing. */
function toggleZoom(editor: Editor, zoomIn: () => void): void {
  if (!editor.getConfig().doubleTapZoom) return;
  const zoom = editor.getZoom();
  const focus = editor.getFocusedPoint();
  zoomIn();
  if (zoom === editor.getZoom() && focus.equals(editor.getFocusedPoint())) editor.setZoom(0, true);
}

function handleSelectPicture(editor: Editor, element: PictureElement): void {
  if (editor.getConfig().selection) editor.setSelectedElement(element);
  editor.onSelectPicture.emit(element);
}

function handleElementError(editor: Editor, event: ElementErrorEvent): void {
  if (!editor.onElementError.isEmpty()) {
    editor.onElementError.emit(event);
    return;
  }
  alert(event.error);
  event.element.reload();
}
