/*
 * Keeps which entry of a colour list is chosen, as an index in a signal, for the selectors that
 * draw the list. A colour given as input is looked up in the list, while a user's choice goes
 * through select, which alone emits. The wanted colour outlives a change of list, so the two
 * inputs may arrive in either order.
 */
import { Directive, EventEmitter, Input, Output, signal } from "@angular/core";
import { Color } from "@/zirca/Color";
import { i18n } from "@/zirca/i18n";

type ColorText = string | null | undefined;

/** Whatever their notation. Fails for a text that is no colour. */
export function colorsEqual(a: ColorText, b: ColorText): boolean {
  return a && b ? Color.fromString(a).equals(Color.fromString(b)) : !a && !b;
}

/** One choice among a list of colour texts. */
@Directive()
export abstract class ColorSelector {
  static readonly colorsEqual = colorsEqual;

  private readonly index = signal(-1);
  private list: readonly string[] = [];
  /** Kept for a list that arrives after the colour. */
  protected wanted: ColorText;

  /** For screen readers. */
  @Input() label = i18n("vrxUi.color.label");
  @Output() readonly onSelect = new EventEmitter<string>();

  get colors(): readonly string[] {
    return this.list;
  }

  @Input()
  set colors(colors: readonly string[]) {
    this.list = colors;
    this.selectedIndex = this.findColorIndex(this.wanted);
  }

  get selectedIndex(): number {
    return this.index();
  }

  set selectedIndex(index: number) {
    this.index.set(index);
  }

  get selectedColor(): string | undefined {
    return this.colors[this.selectedIndex];
  }

  @Input()
  set selectedColor(color: ColorText) {
    this.updateSelectedColor(color);
  }

  select(index: number): void {
    this.selectedIndex = index;
    // Otherwise the next list would bring back the colour that was given before this choice.
    this.wanted = this.selectedColor;
    this.onSelect.emit(this.selectedColor ?? "");
  }

  findColorIndex(color: ColorText): number {
    return this.colors.findIndex((other) => colorsEqual(other, color));
  }

  updateSelectedColor(color: ColorText): void {
    // An equal colour leaves the index alone: of two equal entries the chosen one stays chosen,
    // where a new search would return the first.
    if (!colorsEqual(color, this.selectedColor)) this.selectedIndex = this.findColorIndex(color);
    this.wanted = color;
  }

  protected describe(index: number): string {
    return i18n("vrxUi.color.position", index + 1, this.colors.length);
  }
}
