/*
 * Turns an error and its type into a message for the user. The error setter derives two texts, and
 * the template chooses by displayMessage: if there is one, it stands alone; if not, a general
 * message for the type appears with the technical text in a read-only area and a button to copy
 * it. The class has no way to close itself, so the parent has to act on onClose.
 */
import {
  type AfterViewInit,
  Component,
  type ElementRef,
  EventEmitter,
  Input,
  inject,
  Output,
  viewChild,
} from "@angular/core";
import { BrandingService } from "../../services/branding/BrandingService";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { NestedError } from "../../utils/NestedError";
import { ProjectMessages } from "../ProjectMessages";
import { ErrorType } from "../storage/errors";

/**
 * The Record type makes the compiler demand a title for each ErrorType, so a new type needs an
 * entry here. It also needs a message, whose key the template builds: "load" gives
 * app.loadSaveProjectFailedDialog.loadFailedMessage.
 */
const titles: Readonly<Record<ErrorType, string>> = {
  save: "app.loadSaveProjectFailedDialog.titleSave",
  load: "app.loadSaveProjectFailedDialog.titleLoad",
  delete: "app.loadSaveProjectFailedDialog.titleDelete",
};

/** Reports a failure of the device's store; one without a text for the user comes with its technical text. */
@downgrade()
@Component({
  selector: "load-save-project-failed-dialog",
  imports: [MessagePipe],
  template: `
    <h1 id="load-save-project-failed-dialog-title">{{ getTitleKey() | message }}</h1>
    <div class="dialog-content">
      <p>{{ displayMessage || ("app.loadSaveProjectFailedDialog." + errorType + "FailedMessage" | message) }}</p>
      @if (!displayMessage) {
        <textarea
          #details
          readonly
          aria-labelledby="load-save-project-failed-dialog-title"
          [value]="technicalErrorMessage"
          [style.background]="branding.alertColor"
          [style.border-radius]="branding.globalRadius"
        ></textarea>
      }
    </div>
    <div class="bottom-bar">
      @if (!displayMessage) {
        <button type="button" class="btn quiet" (click)="copyToClipboard()">
          {{ "app.loadSaveProjectFailedDialog.copyToClipboard" | message }}
        </button>
      }
      <button type="button" class="btn continue" (click)="onClose.emit()">
        {{ "app.confirm.dialog.ok" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
  styles: `
    p { white-space: pre-line; }
    textarea { flex: none; padding: var(--s3); border: 0; color: var(--on-accent); font-size: var(--t14); resize: none; }
  `,
})
export class LoadSaveProjectFailedDialog implements AfterViewInit {
  protected readonly branding = inject(BrandingService);
  private readonly messages = inject(ProjectMessages);
  /**
   * Undefined while a display message is shown, because the template then has no textarea. Hence
   * the optional chaining wherever it is read.
   */
  private readonly details = viewChild<ElementRef<HTMLTextAreaElement>>("details");

  @Input() errorType: ErrorType = ErrorType.Save;
  @Output() readonly onClose = new EventEmitter<void>();
  protected technicalErrorMessage = "";
  protected displayMessage = "";

  /**
   * Both texts are set anew with each error, so nothing of an earlier one remains. String() also
   * copes with values that are no Error: null becomes "null".
   */
  @Input() set error(error: unknown) {
    this.technicalErrorMessage = String(error);
    this.displayMessage = (error instanceof NestedError && error.displayMessage) || "";
  }

  ngAfterViewInit(): void {
    // The dialog is put into the page after its content has been built.
    requestAnimationFrame(() => {
      const area = this.details()?.nativeElement;
      // Makes the area as tall as its text, so that 180 gives "180px". A scrollHeight of 0 means
      // that there is no layout to measure, and setting it would make the area collapse.
      if (area?.scrollHeight) area.style.height = `${area.scrollHeight}px`;
    });
  }

  protected getTitleKey(): string {
    return titles[this.errorType];
  }

  protected copyToClipboard(): void {
    const area = this.details()?.nativeElement;
    // The copy command works on the current selection, so the text has to be selected first.
    area?.select();
    try {
      document.execCommand("copy");
      this.messages.toast("app.loadSaveProjectFailedDialog.copiedToClipboard");
    } catch (error) {
      console.warn("Failed to copy to clipboard due to ", error);
    }
    // Drops the selection again by collapsing it to the start. It stands after the catch, so it
    // also runs when copying has thrown.
    area?.setSelectionRange(0, 0);
  }
}
