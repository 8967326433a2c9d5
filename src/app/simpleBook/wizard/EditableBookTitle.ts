import { Component, model } from "@angular/core";
import { MessagePipe } from "../../shared/pipes/MessagePipe";

/** The field for the title on cover and spine. */
@Component({
  selector: "editable-book-title",
  imports: [MessagePipe],
  template: `
    <label>
      {{ "app.tenzo.wizard.title.label" | message }}
      <input
        #field
        type="text"
        enterkeyhint="done"
        autocomplete="off"
        [placeholder]="'app.tenzo.wizard.title.placeholder' | message"
        [value]="text()"
        (input)="text.set(field.value)"
        (keydown.enter)="field.blur()"
      />
    </label>
  `,
  styles: `
    :host { display: block; }
    label { display: grid; gap: var(--s1); color: var(--ink-soft); font-size: var(--t14); }
    input { width: 100%; height: 44px; margin: 0; color: var(--ink); font-size: var(--t16); }
  `,
})
export class EditableBookTitle {
  readonly text = model("");
}
