import { Component, input, output } from "@angular/core";
import type { TextElement } from "@/composer/composition/TextElement";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { type ComposerInput, listen } from "../leftMenu/editorState";
import { LeftMenuStyles } from "../leftMenu/LeftMenuStyles";
import { TextColorSelector } from "./TextColorSelector";
import { TextEditorEditText } from "./TextEditorEditText";
import { TextEditorTextStyleComponent } from "./TextEditorTextStyleComponent";

/** The three text panels in one column. */
@Component({
  selector: "text-editor-desktop",
  imports: [MessagePipe, TextColorSelector, TextEditorEditText, TextEditorTextStyleComponent],
  hostDirectives: [LeftMenuStyles],
  template: `
    <section>
      <h3>{{ "app.textEditor.desktop.editText.title" | message }}</h3>
      <text-editor-edit-text
        [composer]="composer()"
        [textElement]="textElement()"
        [autoCommit]="true"
        (onFocusChange)="onTextEditorFocusChange.emit($event)"
      />
    </section>
    <section>
      <text-editor-text-style [composer]="composer()" [textElement]="textElement()" [autoCommit]="true" />
    </section>
    <section class="color">
      <h3>{{ "app.textEditor.desktop.textColor.title" | message }}</h3>
      <text-color-selector [textElement]="textElement()" [autoCommit]="true" />
    </section>
  `,
  styles: `
    :host { flex: 1 1 0; display: block; overflow: hidden auto; background: var(--paper); }
    section + section { border-top: 1px solid var(--line); }
    h3 { margin: 0; padding: var(--s3) var(--s3) 0; font-size: var(--font-medium); font-weight: 700; }
    .color { min-height: 204px; }
  `,
})
export class TextEditorDesktopComponent {
  readonly composer = input<ComposerInput>();
  readonly textElement = input<TextElement | null>();
  /** The element has left its page. */
  readonly onDelete = output<TextElement>();
  readonly onTextEditorFocusChange = output<boolean>();

  constructor() {
    listen(
      () => [this.textElement()?.onRemove],
      () => {
        const element = this.textElement();
        if (element) this.onDelete.emit(element);
      },
    );
  }
}
