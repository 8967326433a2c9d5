import { inject } from "@angular/core";
import { DialogService } from "../../services/dialog/DialogService";
import { Shortcut } from "../../services/keyboard/Shortcut";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { ComposerService } from "../ComposerService";

const commandKeys = { x: "cut", c: "copy", z: "undo", y: "redo", v: "paste", a: "selectAll" };
const deletingKeys = ["Backspace", "Delete"];
const arrows = { ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, -1], ArrowDown: [0, 1] };

/** The older editor's keys, in the order in which they must be tried. */
export function createShortcuts(owner: object): Shortcut[] {
  const composer = inject(ComposerService);
  const dialogs = inject(DialogService);
  const { platform, OSName } = inject(VistrelXApp);
  const modifier = platform === "osx" || /^mac ?os$/i.test(OSName ?? "") ? "Meta" : "Control";

  /** Leaves a key to a dialog, a menu or a control that has a use for it. */
  class EditorShortcut extends Shortcut {
    override execute(event: KeyboardEvent): boolean {
      const isTaken =
        event.defaultPrevented ||
        dialogs.hasOpenDialogs(true) ||
        // Held a little too long, it would also take the names that a photo leaves behind.
        (event.repeat && deletingKeys.includes(event.key)) ||
        (event.target instanceof HTMLSelectElement && event.key in arrows);
      return !isTaken && super.execute(event);
    }
  }

  const run = (key: string, action: string, held?: typeof modifier) =>
    new EditorShortcut(owner, () => composer.executeAction(action), key, held);
  const move = (pixels: number, held?: "Shift") =>
    Object.entries(arrows).map(([key, [x, y]]) => {
      const nudge = () => composer.moveElementsByPixels(x * pixels, y * pixels);
      return new EditorShortcut(owner, nudge, key, held);
    });
  return [
    ...Object.entries(commandKeys).map(([key, action]) => run(key, action, modifier)),
    ...deletingKeys.map((key) => run(key, "deleteElements")),
    ...move(10, "Shift"),
    ...move(1),
  ];
}
