import { commit } from "@/zirca/undo/TransactionManager";
import type { Editor } from "./Editor";

/** The names that old web views give to keys. */
const IE_KEYS = new Map([
  ["Del", "Delete"],
  ["Right", "ArrowRight"],
  ["Left", "ArrowLeft"],
  ["Up", "ArrowUp"],
  ["Down", "ArrowDown"],
]);

/** In device pixels, with Shift. */
const LARGE_STEP = 10;

/** Returns whether the event should go no further. The clipboard's keys are left to others too. */
export function handleKey(editor: Editor, event: KeyboardEvent): boolean {
  // Nothing may take an element away from under the pointer, or commit half a gesture.
  if (editor.isPreview() || editor.gestures.isRunning()) return true;
  const isCommand = event.getModifierState("Control") || event.getModifierState("Meta");
  const isHandled = runKey(editor, event, isCommand);
  // The browser would also select the texts around the design, or undo what was typed in a field.
  if (isHandled && isCommand) event.preventDefault();
  return isHandled;
}

function runKey(editor: Editor, event: KeyboardEvent, isCommand: boolean): boolean {
  const history = editor.getTransactionManager();
  const step = event.getModifierState("Shift") ? LARGE_STEP : 1;

  switch ((IE_KEYS.get(event.key) ?? event.key).toLowerCase()) {
    case "a":
      if (isCommand) editor.selectAllElements();
      return isCommand;
    case "z":
      if (isCommand && history?.canUndo()) history.undo();
      return isCommand;
    case "y":
      if (isCommand && history?.canRedo()) history.redo();
      return isCommand;
    case "c":
      if (isCommand) editor.copySelectedElements();
      return false;
    case "x":
      if (isCommand) editor.cutSelectedElements();
      return false;
    case "v":
      if (isCommand && !event.repeat) editor.pasteElements();
      return event.repeat;
    case "escape":
      if (editor.getSelectedElement() !== null) editor.clearSelectedElements();
      else editor.clearSelectedPages();
      return false;
    case "delete":
    case "backspace":
      if (editor.isSelectionAllowed("remove")) {
        // An automatic layout may take the others along with the first.
        for (const element of editor.getSelectedElements())
          if (element.isOnPage()) element.remove();
      }
      commit(editor);
      return true;
    case "arrowleft":
      return nudge(editor, -step, 0);
    case "arrowright":
      return nudge(editor, step, 0);
    case "arrowup":
      return nudge(editor, 0, -step);
    case "arrowdown":
      return nudge(editor, 0, step);
    default:
      return false;
  }
}

function nudge(editor: Editor, x: number, y: number): boolean {
  if (editor.getSelectedElement() === null || !editor.isSelectionAllowed("move")) return false;
  commit(editor.moveElementsByPixels(x, y));
  return true;
}
