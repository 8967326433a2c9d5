import {
  Component,
  computed,
  type ElementRef,
  effect,
  input,
  type OnDestroy,
  output,
  untracked,
  viewChild,
} from "@angular/core";
import { toObservable } from "@angular/core/rxjs-interop";
import { fromEvent, race, skip, take, timer } from "rxjs";
import type { TextElement } from "@/composer/composition/TextElement";
import { SoftKeyboardResizeHelper } from "@/vrx-ui/touch/SoftKeyboardResizeHelper";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import type { ComposerInput } from "../leftMenu/editorState";
import { TextPanel } from "./TextPanel";

/** In milliseconds: the panel has slid in by then. */
const FOCUS_DELAY = 500;

/** What a text that came empty with a layout holds, to carry its style. */
const EMPTY_LINE = "\n";

const toOneLine = (text: string) => text.replaceAll("\n", " ");

/** The spine's text, if it repeats this one of the cover. A book's wizard writes the title on both. */
function findCopyOnSpine(title?: TextElement | null): TextElement | null {
  if (!title?.isInPageGroup() || !title.getPage().isCover() || title.isEmpty()) return null;
  const spine = title.getComposition().getSpineText();
  return spine !== title && spine?.getText() === toOneLine(title.getText()) ? spine : null;
}

@Component({
  selector: "text-editor-edit-text",
  imports: [MessagePipe, SoftKeyboardResizeHelper],
  template: `
    <textarea
      #field
      uiSoftKeyboardResizeHelper
      [attr.aria-label]="'app.textEditor.desktop.editText.title' | message"
      [maxLength]="maxLength()"
      [style.text-align]="textAlignment()"
      (input)="setText(field.value)"
      (focus)="reportFocus(true)"
      (blur)="reportFocus(false)"
      (contextmenu)="$event.stopPropagation()"
    ></textarea>
  `,
  styles: `
    :host { flex: auto; display: flex; padding: var(--s3); }
    textarea {
      flex: auto;
      width: 100%;
      height: auto;
      min-height: 100px;
      margin: 0;
      padding: var(--s2) var(--s3);
      border: 1px solid var(--line);
      border-radius: var(--r-s);
      font: inherit;
      font-size: var(--font-large);
      resize: none;
    }
  `,
})
export class TextEditorEditText extends TextPanel implements OnDestroy {
  private hasFocus = false;

  readonly composer = input<ComposerInput>();
  /** A page full of the smallest letters: what is pasted beyond is lost without a word. */
  readonly maxLength = input(5000);
  readonly onTextChange = output<string>();
  readonly onFocusChange = output<boolean>();

  private readonly field = viewChild<ElementRef<HTMLTextAreaElement>>("field");
  private readonly text = this.observeText((element) => element.getText());
  protected readonly textAlignment = this.observeText((element) =>
    element.getDocument()?.getAlignment(),
  );
  /** Found before the first letter: a title that is being typed may pass by other words on the spine. */
  private readonly copyOnSpine = computed(() => findCopyOnSpine(this.textElement()));

  constructor() {
    super();
    effect(() => {
      const [field, text] = [this.field()?.nativeElement, this.text()];
      // Writing the same text again would move the caret, and end what an input method is composing.
      if (!field || text === null || field.value === text) return;
      // The customer would write below it.
      field.value = text === EMPTY_LINE ? "" : text;
      untracked(() => this.onTextChange.emit(text));
    });
    // After choosing an alignment, the user can type on.
    toObservable(this.textAlignment)
      .pipe(skip(1))
      .subscribe(() => this.textElement() && this.focus());
    effect((onCleanup) => {
      if (!this.textElement()?.isEmpty()) return;
      // Those who type sooner would lose their first letters.
      const start = race(timer(FOCUS_DELAY), fromEvent(window, "keydown", { capture: true }));
      const waiting = start.pipe(take(1)).subscribe(() => this.focus());
      onCleanup(() => waiting.unsubscribe());
    });
  }

  /** A field that is removed reports its blur too late, or never. */
  ngOnDestroy(): void {
    this.reportFocus(false);
  }

  async setText(text: string): Promise<void> {
    if (text === this.textElement()?.getText()) return;
    this.onTextChange.emit(text);
    const copy = this.copyOnSpine();
    await this.change(async (element) => {
      await Promise.all([
        this.texts.setText(element, text),
        copy && this.texts.setText(copy, toOneLine(text)),
      ]);
    });
  }

  focus(): void {
    this.field()?.nativeElement.focus({ preventScroll: true });
  }

  protected reportFocus(hasFocus: boolean): void {
    if (hasFocus === this.hasFocus) return;
    this.hasFocus = hasFocus;
    this.onFocusChange.emit(hasFocus);
  }
}
