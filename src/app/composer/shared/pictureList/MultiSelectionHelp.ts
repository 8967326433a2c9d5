import { Component, inject } from "@angular/core";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { downgrade } from "../../../utils/bridge/marks";
import { VistrelXApp } from "../../../vrx/VistrelXApp";

const SYSTEMS: Partial<Record<string, string>> = { Windows: "win", "Mac OS": "osx" };

/** Tells the user of a desktop browser how to choose several files at once. */
@downgrade()
@Component({
  selector: "multi-selection-help",
  imports: [MessagePipe],
  template: `
    @if (system) {
      <div class="secondary">
        <strong>{{ "app.editor.fileSelection.description.title" | message }}</strong>
        <p>{{ "app.editor.fileSelection.description.text" | message }}</p>
        <p>{{ "app.editor.fileSelection.description." + system + ".text" | message }}</p>
      </div>
    }
  `,
  styles: `
    div { margin: var(--s3); padding: var(--s3); border-radius: var(--r-m); background: var(--accent-tint); }
    strong { color: var(--ink); font-weight: 500; }
  `,
})
export class MultiSelectionHelp {
  protected readonly system?: string;

  constructor() {
    const { OSName = "", runtime, device } = inject(VistrelXApp);
    const isBrowser = runtime === "lumora" || runtime === "browser";
    if (isBrowser && device === "desktop") this.system = SYSTEMS[OSName];
  }
}
