import type { DialogOptions } from "../../services/dialog/DialogService";
import { editorDialog } from "../../shared/dialogs/editorDialog";

/** Loads the projects' dialogs, and returns the options that open the one with this element. */
export async function loadProjectDialog(tag: string, bindings = ""): Promise<DialogOptions> {
  await import("./registrations");
  return { ...editorDialog(tag), template: `<${tag} ${bindings}></${tag}>` };
}

/** On touch screens the keyboard would cover a centred field. */
export const withKeyboard = (className: string) => ({
  className: `${className} Dialog--touchTop`,
  focusAnswer: false,
});

/** Only its own buttons close it. */
export const insistent = {
  showClose: false,
  closeByDocument: false,
  closeByEscape: false,
} as const;
