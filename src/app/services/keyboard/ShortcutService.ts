import { Injectable } from "@angular/core";
import { downgradeInjectable } from "../../utils/bridge/marks";
import { isTyping } from "./isTyping";
import type { Shortcut } from "./Shortcut";

/**
 * Runs the first shortcut that fits a key press, so an owner adds "Shift and a key" before the key alone.
 */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class ShortcutService {
  private shortcuts: readonly Shortcut[] = [];

  constructor() {
    window.addEventListener("keydown", (event) => {
      if (!isTyping(event)) this.shortcuts.some((shortcut) => shortcut.execute(event));
    });
  }

  addShortcut(shortcut: Shortcut): void {
    this.shortcuts = [...this.shortcuts, shortcut];
  }

  removeShortcuts(context: object): void {
    this.shortcuts = this.shortcuts.filter((shortcut) => shortcut.context !== context);
  }
}
