/*
 * Shows a text field and, under it, the records that contain the typed text. Each input event goes
 * to `updateSearch`, which keeps the term for the label and puts what `search` finds into the
 * `results` signal, from which the template draws one button per record. A tap runs `emitTap`,
 * which hands out the record itself and empties the list. Results change only on these two paths,
 * so new `data` shows at the next input.
 */
import {
  type AfterContentInit,
  ChangeDetectionStrategy,
  Component,
  EventEmitter,
  Input,
  Output,
  signal,
} from "@angular/core";
import { IllegalArgumentError } from "@/zirca/errors";
import { TapDirective } from "../pointer/TapDirective";
import { RequiredInput } from "../RequiredInput";

export interface SearchResult<T> {
  /** The searched text in lower case, cut so that every second piece is the term. */
  readonly value: readonly string[];
  /**
   * The record as it was given, not in lower case. The template also tracks its button by it, so a
   * record should be in `data` only once.
   */
  readonly object: T;
  readonly searchCount: number;
}

/** Searches one text field of some records while the user types. */
@Component({
  selector: "ui-search-bar",
  imports: [TapDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { "[attr.disabled]": "disabled" },
  template: `
    <label>
      <input #field type="text" autocomplete="off" (input)="updateSearch(field.value)" />
      <span class="label" [class.labelFixed]="searchTerm()">{{ label }}</span>
    </label>
    <div class="results">
      @for (result of results(); track result.object) {
        <button type="button" (uiTap)="emitTap(result)">
          @for (piece of result.value; track $index) {
            @if ($odd) {
              <strong [textContent]="piece"></strong>
            } @else {
              <span [textContent]="piece"></span>
            }
          }
        </button>
      }
    </div>
  `,
  styles: `
    :host { display: block; padding-top: 18px; }
    label { position: relative; display: block; border-bottom: 2px solid var(--ink, #000); }
    label::after {
      content: "";
      position: absolute;
      inset: 100% 0 auto;
      height: 2px;
      background: #ccc;
      transform: scaleX(0);
      transition: transform 0.3s;
    }
    :host(:is(:hover, :focus-within)) label::after { transform: none; }
    :host(:focus-within) label::after { background: var(--select, blue); }
    input, button { display: block; box-sizing: border-box; width: 100%; min-height: 44px; padding: 0 12px; border: 0; }
    input { border-radius: 5px 5px 0 0; background: #eee; font-size: 13px; outline: none; }
    .label { position: absolute; top: 10px; left: 12px; pointer-events: none; transition: all 0.3s; }
    .labelFixed, :host(:focus-within) .label { top: -18px; left: 0; font-size: 12px; }
    .results:has(button) { border: 1px solid var(--line, #ddd); }
    button { background: var(--paper, #fff); font: inherit; text-align: start; cursor: pointer; outline-offset: -2px; }
    button + button { border-top: 1px solid var(--line, #ddd); }
    button:hover { background: #eee; }
  `,
})
export class SearchBarComponent<T extends object> implements AfterContentInit {
  @Input() @RequiredInput() data?: readonly T[];
  /** The name of the field that is searched. */
  @Input() @RequiredInput() searchPath = "";
  @Input() disabled: boolean | string | null = null;
  @Input() label = "";
  /** One more than the results that are listed at most. */
  @Input() limit = 20;
  @Output() readonly itemTap = new EventEmitter<T>();

  readonly searchTerm = signal("");
  readonly results = signal<readonly SearchResult<T>[]>([]);

  /**
   * Tries the path on the last record only, and only once. `data` must therefore be set and
   * non-empty by now, with some text in that record's field; otherwise this throws.
   */
  ngAfterContentInit(): void {
    const last = this.data?.at(-1);
    if (!last || !this.getText(last)) {
      throw new IllegalArgumentError("The provided searchpath is not present in the dataset.");
    }
  }

  updateSearch(searchTerm: string): void {
    this.searchTerm.set(searchTerm);
    // Below two characters the list is emptied. This also keeps an empty term from `split`, which
    // would cut the text into single characters.
    this.results.set(searchTerm.length < 2 ? [] : this.search(searchTerm.toLowerCase()));
  }

  emitTap(result: SearchResult<T>): void {
    this.itemTap.emit(result.object);
    this.results.set([]);
  }

  private search(term: string): SearchResult<T>[] {
    return (this.data ?? [])
      .map((object) => {
        // With the term "an", "banana" is cut into "b", an empty piece and "a": three pieces
        // around two occurrences.
        const around = this.getText(object).toLowerCase().split(term);
        // Puts the term before each piece and drops the first, so "banana" becomes "b", "an", an
        // empty piece, "an", "a". Empty pieces must stay, or the term would leave the odd places
        // that the template makes bold.
        const value = around.flatMap((piece) => [term, piece]).slice(1);
        return { value, object, searchCount: around.length - 1 };
      })
      .filter(({ searchCount }) => searchCount > 0)
      .sort((a, b) => b.searchCount - a.searchCount)
      .slice(0, Math.max(0, this.limit - 1));
  }

  private getText(record: T): string {
    // A missing or null field counts as empty text, and a number is searched by its digits.
    return String(Reflect.get(record, this.searchPath) ?? "");
  }
}
