/*
 * Keeps a number within limits and lets it be changed by buttons, arrow keys or typing. A bound
 * value goes through getValidNumber to show, which sets the signal and the text without emitting.
 * What the user does ends in change instead, the one place that emits valueChange: steps and
 * finished text arrive there through commit, text still being typed through handleTyping. The text
 * field is written by hand and not by a template binding, so a half-typed number isn't overwritten
 * while the signal already holds an older or newer value.
 */
import {
  Component,
  type ElementRef,
  EventEmitter,
  Input,
  type OnChanges,
  type OnInit,
  Output,
  type SimpleChanges,
  signal,
  ViewChild,
} from "@angular/core";
import { clamp, round } from "@/zirca/math";
import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import { AssetUrlPipe } from "../AssetUrlPipe";
import { darkenColor } from "../branding/colors";
import { type BrandingComponent, createBrandingDirective } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { SvgIconComponent } from "../icon/SvgIconComponent";
import { consume } from "../keys";
import { PointerDownDirective } from "../pointer/PointerDownDirective";
import { isMainPress } from "../pointer/presses";
import { IntervalCounter } from "./IntervalCounter";

/** With the decimal sign of the page's language. */
function format(value: number): string {
  // The second character of 0.5 written in the page's language is its decimal sign: German gives
  // "0,5", so 12.5 becomes "12,5". A whole number has no point to replace and stays as it is.
  // readText turns a comma back.
  const language = document.documentElement.lang || "en";
  return String(value).replace(".", (0.5).toLocaleString(language).charAt(1));
}

/** A number field between a minus and a plus, which repeat while they are held. Reports only what the user does. */
@Component({
  selector: "ui-number-stepper",
  imports: [AssetUrlPipe, PointerDownDirective, SvgIconComponent],
  host: { "[class.disabled]": "disabled", "[attr.title]": "tooltip" },
  template: `
    <button
      type="button"
      class="control left"
      tabindex="-1"
      [title]="decreaseTooltip"
      [disabled]="disabled"
      (uiPointerDown)="decrease($event)"
      (click)="$event.detail === 0 && decrease()"
    >
      <ui-svg-icon [imageUrl]="'images/minus' | uiAssetUrl" [size]="size" />
    </button>
    <input
      #field
      type="text"
      role="spinbutton"
      autocomplete="off"
      [attr.inputmode]="minValue < 0 ? null : 'numeric'"
      [attr.aria-label]="tooltip"
      [attr.aria-valuenow]="value"
      [attr.aria-valuemin]="minValue"
      [attr.aria-valuemax]="maxValue"
      [disabled]="disabled"
      (keypress)="assertNumber($event)"
      (keydown)="handleKey($event)"
      (input)="handleTyping()"
      (blur)="commitText()"
    />
    <button
      type="button"
      class="control right"
      tabindex="-1"
      [title]="increaseTooltip"
      [disabled]="disabled"
      (uiPointerDown)="increase($event)"
      (click)="$event.detail === 0 && increase()"
    >
      <ui-svg-icon [imageUrl]="'images/plus' | uiAssetUrl" [size]="size" />
    </button>
  `,
  styles: `
    :host {
      display: inline-flex;
      box-sizing: border-box;
      max-width: 120px;
      min-height: 44px;
      border-width: 1px;
      border-style: solid;
      border-radius: var(--r-button, 0.2rem);
      touch-action: none;
      -webkit-tap-highlight-color: transparent;
      -webkit-touch-callout: none;
    }
    :host(.disabled) { opacity: 0.5; pointer-events: none; }
    .control, input {
      padding: 0;
      border: 0;
      border-radius: inherit;
      background: none;
      box-shadow: none;
      color: inherit;
      font: inherit;
      outline-offset: -2px;
    }
    .control {
      display: grid;
      flex: none;
      place-items: center;
      width: 36px;
      cursor: pointer;
      -webkit-user-select: none;
      user-select: none;
    }
    .control:active { background: rgb(0 0 0 / 10%); }
    /* At this size the strokes of the icon set would be hairlines. */
    ui-svg-icon { scale: 1.6; }
    input { width: 100%; min-width: 0; height: auto; min-height: 20px; text-align: center; }
  `,
})
export class NumberStepperComponent implements BrandingComponent, OnChanges, OnInit {
  /**
   * Static, so that the field is there before the first check and show can write to it early.
   */
  @ViewChild("field", { static: true }) private field?: ElementRef<HTMLInputElement>;
  /**
   * The last accepted number, not the text in the field. As a signal it refreshes aria-valuenow
   * when it changes.
   */
  private readonly current = signal(0);
  /**
   * The value as it was bound, before any clamping, so that it can be read again once the limits
   * are known.
   */
  private given: unknown = 0;

  @Input() disabled = false;
  /** Of the two icons, in pixels. */
  @Input() size = 10;
  @Input() step = 1;
  @Input("min") minValue = 0;
  /**
   * Leaves the upper side practically open while no limit is bound.
   */
  @Input("max") maxValue = Number.MAX_SAFE_INTEGER;
  @Input() tooltip = "Number-Stepper";
  @Input() increaseTooltip = "increase";
  @Input() decreaseTooltip = "decrease";
  @Output() readonly valueChange = new EventEmitter<number>();

  constructor() {
    createBrandingDirective(this);
  }

  get value(): number {
    return this.current();
  }

  @Input()
  set value(value: number | string | null | undefined) {
    // With [value]="-5" set before [min]="-10", the minimum is still 0 here and the field would
    // show 0. The raw -5 is kept, and ngOnChanges, which runs after all bound inputs are set,
    // shows it properly.
    this.given = value;
    this.show(this.getValidNumber(value));
  }

  /** The limits may have arrived after the value. */
  ngOnChanges(changes: SimpleChanges): void {
    if ("value" in changes) this.show(this.getValidNumber(this.given));
  }

  ngOnInit(): void {
    // Needed when no value is bound, as ngOnChanges then does nothing: with a minimum of 4 the
    // initial 0 becomes 4.
    this.show(this.getValidNumber(this.given));
  }

  /**
   * Pointer presses hand over their event. Arrow keys call without one, as do clicks whose detail
   * is 0, which come from the keyboard or from assistive tools. A click by mouse has a detail of
   * at least 1 and is ignored by the template, since its press has already made the step.
   */
  increase(press?: PointerDownEvent): void {
    this.stepBy(this.step, press);
  }

  decrease(press?: PointerDownEvent): void {
    this.stepBy(-this.step, press);
  }

  /**
   * Takes anything: "12px" gives 12, while null, empty text and other non-numbers give 0. Clamping
   * comes last, so with a minimum of 4 they end as 4.
   */
  getValidNumber(value: unknown): number {
    return clamp(Number.parseFloat(String(value)) || 0, this.minValue, this.maxValue);
  }

  assertNumber(event: KeyboardEvent): void {
    const { key } = event;
    // Safari reports its shortcuts, such as pasting, as key presses.
    if (event.metaKey || event.ctrlKey) return;
    // A minus makes sense only where numbers below zero are allowed.
    const isPartOfNumber = /^\d$/.test(key) || (key === "-" && this.minValue < 0);
    if (!isPartOfNumber || !this.isInRange(this.value)) event.preventDefault();
  }

  getBrandingStyle({ uiButtonColor }: Theme): StyleRecord {
    return { "&&": { borderColor: darkenColor(uiButtonColor, 0.1), background: uiButtonColor } };
  }

  /**
   * The early return leaves digits, Tab and the other keys to the browser; only the three handled
   * ones are consumed.
   */
  protected handleKey(event: KeyboardEvent): void {
    if (event.key === "ArrowUp") this.increase();
    else if (event.key === "ArrowDown") this.decrease();
    else if (event.key === "Enter") this.commitText();
    else return;
    consume(event);
  }

  /** A number out of range may be the start of one in range, so it waits for Enter or for the focus to leave. */
  protected handleTyping(): void {
    // With limits of 4 and 200, typing "12" passes through 1, which is left alone, and then
    // reports 12. Empty text gives NaN, which is in no range. Calling change and not commit leaves
    // the text and the caret as they are.
    const typed = Number.parseFloat(this.readText());
    if (this.isInRange(typed)) this.change(typed);
  }

  protected commitText(): void {
    // Text that already stands for the value is left alone, so merely passing through the field
    // reports nothing.
    const text = this.readText();
    if (text !== String(this.value)) this.commit(text);
  }

  private readText(): string {
    return this.field!.nativeElement.value.replace(",", ".");
  }

  /**
   * A press starts the repetition and also makes the first step at once. The repeated calls carry
   * no press, so they don't start further intervals. Each one adds to the value of that moment,
   * not to the one at the start.
   */
  private stepBy(step: number, press?: PointerDownEvent): void {
    if (press && !isMainPress(press)) return;
    if (press) IntervalCounter.startDelayedInterval(press, () => this.stepBy(step));
    // Sums of fractions are off in their last digits.
    this.commit(round(this.value + step, 6));
  }

  private commit(value: number | string): void {
    // Must come before show, which sets the signal too: the other way round, change would find the
    // value equal and never emit. Showing afterwards also replaces text such as "abc" or "999" by
    // the number that was accepted. A step beyond a limit is clamped back to the same value and
    // reports nothing.
    this.change(this.getValidNumber(value));
    this.show(this.value);
  }

  private change(value: number): void {
    if (value === this.value) return;
    this.current.set(value);
    if (!this.disabled) this.valueChange.emit(value);
  }

  /**
   * Sets without emitting, so a bound value doesn't echo to its owner. The field can still be
   * missing when an input is set very early; ngOnInit then writes the text.
   */
  private show(value: number): void {
    this.current.set(value);
    if (this.field) this.field.nativeElement.value = format(value);
  }

  /**
   * Both limits belong to the range. NaN fails the comparisons and so counts as outside.
   */
  private isInRange(value: number): boolean {
    return value >= this.minValue && value <= this.maxValue;
  }
}
