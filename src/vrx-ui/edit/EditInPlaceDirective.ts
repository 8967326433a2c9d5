import {
  ChangeDetectorRef,
  Component,
  ElementRef,
  EventEmitter,
  Input,
  inject,
  type OnDestroy,
  Output,
  ViewChild,
} from "@angular/core";
import { i18n } from "@/zirca/i18n";
import { injectHostElement } from "../hostElement";
import { consume } from "../keys";
import { HoldDirective } from "../pointer/HoldDirective";
import { onHostTap } from "../pointer/TapDirective";
import { SoftKeyboardResizeHelper } from "../touch/SoftKeyboardResizeHelper";

/** After this many presses outside, a rejected text is given up. */
const CLICKS_TO_GIVE_UP = 3;

/** Turns its host's text into a field on a tap. The owner takes the accepted text and binds it again. */
@Component({
  selector: "[uiEditInPlace]",
  exportAs: "uiEditInPlace",
  imports: [SoftKeyboardResizeHelper],
  host: { "[class.editing]": "editingActive" },
  template: `
    @if (editingActive) {
      <input
        #focusable
        type="text"
        enterkeyhint="done"
        uiSoftKeyboardResizeHelper
        [attr.aria-label]="label"
        [attr.aria-invalid]="isInputInvalid"
        [class.invalid]="isInputInvalid"
        [style.width]="inputWidth"
        [value]="value"
        (input)="onValueEdit(focusable.value)"
        (keydown.enter)="isEnterDown = true"
        (keyup.enter)="handleEnterUp()"
        (keydown.tab)="acceptEditing()"
      />
    } @else {
      <span
        #focusable
        role="button"
        tabindex="0"
        (keydown.enter)="$event.preventDefault(); focusable.click()"
        (keydown.space)="$event.preventDefault(); focusable.click()"
        ><ng-content
      /></span>
    }
  `,
  styles: `
    /* A target of 24 pixels, without making the line higher. */
    span { padding-block: 4px; }
    :host(:hover:not(.editing)) { text-decoration: underline; cursor: text; }
    /* As high as the text, so that nothing around it moves. */
    input {
      box-sizing: border-box;
      max-width: 100%;
      min-height: 0;
      margin: 0;
      padding: 0;
      border: 1px solid transparent;
      border-radius: var(--r-s, 0);
      background: transparent;
      box-shadow: none;
      color: inherit;
      font: inherit;
    }
    .invalid { border-color: var(--error, red); outline-color: var(--error, red); }
  `,
})
export class EditInPlaceDirective implements OnDestroy {
  private readonly host = injectHostElement();
  private readonly changes = inject(ChangeDetectorRef);
  private readonly taps = onHostTap(() => this.startEditing());
  private readonly holds = HoldDirective.createAndConnect(inject(ElementRef), () =>
    this.startEditing(),
  );
  @ViewChild("focusable") private focusable?: ElementRef<HTMLElement>;
  private watch?: AbortController;
  private text = "";
  /** The Enter that opens the field is released in it too. */
  protected isEnterDown = false;

  @Input("uiEditInPlaceValidator") validator: ((text: string) => unknown) | null = null;
  @Input("uiEditInPlaceInputWidth") inputWidth = "100%";
  /** Names the field for screen readers. */
  @Input("uiEditInPlaceLabel") label = i18n("vrxUi.editInPlace.label");
  @Output() readonly uiEditInPlaceChange = new EventEmitter<string>();
  @Output() readonly uiEditInPlaceInvalidValue = new EventEmitter<string>();
  @Output() readonly uiOnEditInPlaceCancel = new EventEmitter<string>();

  editedValue = "";
  editingActive = false;
  isInputInvalid = false;
  clickAwayCounter = 0;

  get value(): string {
    return this.text;
  }

  @Input("uiEditInPlace")
  set value(value: string) {
    this.text = this.editedValue = value;
  }

  startEditing(): void {
    if (this.editingActive) return;
    this.editedValue = this.value;
    this.isInputInvalid = this.isEnterDown = false;
    this.clickAwayCounter = 0;
    this.setEditing(true);
    this.focusable?.nativeElement.focus();

    this.watch = new AbortController();
    const options = { capture: true, signal: this.watch.signal };
    addEventListener("pointerdown", (event) => this.checkPointerOutside(event), options);
    addEventListener("keydown", (event) => this.checkEscape(event), options);
  }

  onValueEdit(text: string): void {
    this.editedValue = text;
    this.clickAwayCounter = 0;
    this.checkInputValidity();
  }

  checkInputValidity(): void {
    this.isInputInvalid = this.validator ? !this.validator(this.editedValue) : false;
  }

  acceptEditing(): void {
    if (this.isInputInvalid) {
      this.uiEditInPlaceInvalidValue.emit(this.editedValue);
      return;
    }
    this.stopEditing();
    this.uiEditInPlaceChange.emit(this.editedValue);
  }

  cancelEditing(): void {
    this.isInputInvalid = false;
    this.editedValue = this.value;
    this.stopEditing();
    this.uiOnEditInPlaceCancel.emit(this.value);
  }

  checkPointerOutside(event: Event): void {
    if (event.composedPath().includes(this.host)) return;
    this.clickAwayCounter++;
    if (this.isInputInvalid && this.clickAwayCounter >= CLICKS_TO_GIVE_UP) this.cancelEditing();
    else this.acceptEditing();
  }

  ngOnDestroy(): void {
    this.holds.destroy();
    this.watch?.abort();
  }

  protected handleEnterUp(): void {
    if (this.isEnterDown) this.acceptEditing();
  }

  private checkEscape(event: KeyboardEvent): void {
    if (event.key !== "Escape") return;
    consume(event);
    this.cancelEditing();
  }

  private stopEditing(): void {
    const hadFocus = this.host.contains(document.activeElement);
    this.watch?.abort();
    this.setEditing(false);
    if (hadFocus) this.focusable?.nativeElement.focus();
  }

  private setEditing(isEditing: boolean): void {
    this.editingActive = isEditing;
    // In the field, a touch must place the caret.
    this.taps.preventTouchClick = !isEditing;
    this.changes.detectChanges();
    this.changes.markForCheck();
  }
}
