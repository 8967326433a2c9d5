/*
 * An input for a name, bound two ways, with a hint for when it is missing. Each input event writes
 * the text to the model and marks the field as dirty, and the two together decide whether the
 * error shows. Enter emits confirmed without checking the name, so the parent has to do that.
 */
import { Component, inject, model, output, signal } from "@angular/core";
import { SoftKeyboardResizeHelper } from "@/vrx-ui/touch/SoftKeyboardResizeHelper";
import { AutofocusDirective } from "../../shared/focus/AutofocusDirective";
import { ScrollIntoViewDirective } from "../../shared/focus/ScrollIntoViewDirective";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** The required name of a project. */
@Component({
  selector: "project-name-field",
  imports: [AutofocusDirective, MessagePipe, ScrollIntoViewDirective, SoftKeyboardResizeHelper],
  template: `
    @let label = "app.editor.projectDialog.projectName" | message;
    @let isMissing = dirty() && !name();
    <label>
      {{ label }}
      <input
        #field
        type="text"
        name="name"
        required
        autocomplete="off"
        autoFocusElement
        scrollIntoView
        uiSoftKeyboardResizeHelper
        [scrollOnFocus]="scrollsIntoView"
        [value]="name()"
        [class.error]="isMissing"
        [attr.aria-invalid]="isMissing"
        (input)="name.set(field.value); dirty.set(true)"
        (keydown.enter)="$event.preventDefault(); confirmed.emit()"
      />
    </label>
    <p class="hint" aria-live="polite">{{ isMissing ? ("app.error.required" | message: label) : "" }}</p>
  `,
  styles: `
    label { display: grid; gap: var(--s1); font-size: var(--t14); font-weight: 500; }
    input {
      min-width: 0;
      height: 44px;
      padding: 0 var(--s3);
      border: 1px solid color-mix(in srgb, var(--ink-soft) 65%, var(--paper));
      border-radius: var(--r-s);
      font-size: var(--t16);
      font-weight: 400;
    }
    input.error { border-color: var(--error); }
    .hint { min-height: 20px; color: var(--error); font-size: var(--t14); }
    :host(:not(:focus-within)) .hint { visibility: hidden; }
  `,
})
export class ProjectNameField {
  private readonly vrxApp = inject(VistrelXApp);

  readonly name = model.required<string>();
  /** By the Enter key. */
  readonly confirmed = output();
  /**
   * Keeps a field that starts without a name from showing an error at once. Typing a letter and
   * deleting it shows the error, as nothing sets this back to false.
   */
  protected readonly dirty = signal(false);
  /**
   * Both conditions must hold: a phone on a platform other than "ios" gives true, a phone on "ios"
   * gives false, and a desktop gives false on any platform.
   */
  protected readonly scrollsIntoView =
    this.vrxApp.device !== "desktop" && this.vrxApp.platform !== "ios";
}
