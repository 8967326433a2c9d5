import { Directive, type ElementRef, type OnInit, ViewChild } from "@angular/core";
import { BehaviorSubject } from "rxjs";

function change<T>(state: BehaviorSubject<T>, value: T): void {
  if (value !== state.value) state.next(value);
}

/** The base of widgets whose focus, availability, tab index and tooltip can be observed. */
@Directive()
export abstract class Widget implements OnInit {
  /** The element of the subclass's template that is marked `#focusElement`. */
  @ViewChild("focusElement", { static: true }) focusElementRef?: ElementRef<HTMLElement>;

  readonly focused$ = new BehaviorSubject(false);
  readonly disabled$ = new BehaviorSubject(false);
  readonly tabIndex$ = new BehaviorSubject(0);
  readonly toolTip$ = new BehaviorSubject("");

  get focused(): boolean {
    return this.focused$.value;
  }

  set focused(focused: boolean) {
    if (this.focusElementRef) change(this.focused$, focused);
  }

  get disabled(): boolean {
    return this.disabled$.value;
  }

  set disabled(disabled: boolean) {
    change(this.disabled$, disabled);
  }

  get tabIndex(): number {
    return this.tabIndex$.value;
  }

  set tabIndex(tabIndex: number) {
    change(this.tabIndex$, tabIndex);
  }

  get toolTip(): string {
    return this.toolTip$.value;
  }

  set toolTip(toolTip: string) {
    change(this.toolTip$, toolTip);
  }

  ngOnInit(): void {
    const element = this.focusElementRef?.nativeElement;
    if (!element) return;
    this.focused$.subscribe((focused) => (focused ? element.focus() : element.blur()));
    element.addEventListener("focus", () => this.focus());
    element.addEventListener("blur", () => this.blur());
  }

  enable(): void {
    this.disabled = false;
  }

  disable(): void {
    this.disabled = true;
  }

  focus(): void {
    this.focused = true;
  }

  blur(): void {
    this.focused = false;
  }
}
