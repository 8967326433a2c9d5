import { Element, PictureElement, TextElement } from "../../composition";
import type { Editor } from "./editor";

/** Stands before an entry that is set apart from the one above. */
const SEPARATOR = "-";

function listPictureEntries(editor: Editor, element: PictureElement): string[] {
  const hasEnhancement = nuvel.config.getBoolean(
    "qem.composer.toggleImageEnhancementEnabled",
    false,
  );
  return [
    SEPARATOR,
    "editPicture",
    element.isBackground() ? "unsetBackground" : "useAsPageBackground",
    ...["removeDecoEffects", "spreadOutDecoEffect"].filter((name) =>
      editor.getAction(name).isEnabled(),
    ),
    ...(hasEnhancement ? ["toggleImageEnhancement"] : []),
  ];
}

function listEntries(editor: Editor, target: unknown): string[] {
  if (!(target instanceof Element)) return ["paste", "addText", SEPARATOR, "selectAll"];
  return [
    "bringElementsToFront",
    "sendElementsToBack",
    ...(target instanceof PictureElement ? listPictureEntries(editor, target) : []),
    ...(target instanceof TextElement ? ["editText"] : []),
    SEPARATOR,
    "cut",
    "copy",
    "paste",
    "deleteElements",
    SEPARATOR,
    "selectAll",
  ];
}

export function createContextMenu(editor: Editor, target: unknown): nuvel.ui.PopupMenu {
  const menu = new nuvel.ui.PopupMenu();
  const names = listEntries(editor, target);
  names.forEach((name, i) => {
    if (name === SEPARATOR) return;
    const item =
      name === "toggleImageEnhancement" ? new nuvel.ui.MenuCheckItem() : new nuvel.ui.MenuItem();
    const isSeparate =
      names[i - 1] === SEPARATOR && editor.getAction(names[i - 2]).getVisibility() !== false;
    menu.append(item.toggleClass("separate", isSeparate));
    item.setAction(editor.getAction(name));
  });
  return menu;
}
