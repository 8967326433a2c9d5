/*
 * Keeps one chosen and one highlighted option, and shows the chosen one's text in a trigger. The
 * dropdown child owns the overlay and reports each opening and closing to handleOverlayOpen, which
 * adds or removes a key listener on the window. Keys move only the highlight; Enter turns it into
 * the choice. A user's choice goes through selectOption and a binding's through adoptOption; both
 * use `choose`, which keeps the options' `selected` flags in step and says whether there is
 * anything to report.
 */
import {
  type AfterContentInit,
  Component,
  ContentChildren,
  type ElementRef,
  EventEmitter,
  forwardRef,
  Input,
  inject,
  type OnDestroy,
  Output,
  QueryList,
  signal,
  ViewChild,
} from "@angular/core";
import { i18n } from "@/zirca/i18n";
import { BRANDING_COMPONENT, BrandingDirective } from "../branding/BrandingDirective";
import type { BrandingComponent } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { iconColor } from "../icon/iconColor";
import { SvgIconComponent } from "../icon/SvgIconComponent";
import { consume } from "../keys";
import { TapDirective } from "../pointer/TapDirective";
import { UrlResolver } from "../UrlResolver";
import { OptionComponent } from "./OptionComponent";
import { SelectDropdown } from "./SelectDropdown";
import { SelectOptionsService } from "./SelectOptionsService";

/**
 * previousOption is null for the first choice, and also where the option chosen before has left
 * the content.
 */
export interface OptionChangeEvent<Value = unknown> {
  readonly currentOption: OptionComponent<Value>;
  readonly previousOption: OptionComponent<Value> | null;
}

/** A single choice among the `ui-option` elements of its content. */
@Component({
  selector: "ui-select",
  imports: [BrandingDirective, SelectDropdown, SvgIconComponent, TapDirective],
  providers: [
    SelectOptionsService,
    { provide: BRANDING_COMPONENT, useExisting: forwardRef(() => SelectComponent) },
  ],
  host: { "[class.disabled]": "disabled" },
  template: `
    <div
      #trigger
      uiBranding
      class="trigger"
      role="combobox"
      aria-haspopup="listbox"
      [tabIndex]="disabled ? -1 : 0"
      [attr.aria-label]="label"
      [attr.aria-disabled]="disabled || null"
      [attr.aria-expanded]="overlayOpened"
      [attr.aria-controls]="overlayOpened ? dropdown.listId : null"
      [attr.aria-activedescendant]="overlayOpened ? preselectedOption?.id : null"
      (keydown.enter)="handleEnter($event)"
      (uiTap)="toggle()"
    >
      <span class="text">{{ selectedOption?.viewValue }}</span>
      <ui-svg-icon [imageUrl]="svgImageUrl" [size]="16" />
    </div>
    <ui-select-dropdown
      [selectReference]="trigger"
      [fullscreen]="fullscreen"
      [label]="label"
      (isOverlayOpen)="handleOverlayOpen($event)"
    >
      <ng-content />
    </ui-select-dropdown>
  `,
  styles: `
    :host { display: block; min-width: 0; }
    :host(.disabled) { opacity: 0.5; pointer-events: none; }
    :host(.disabled) .trigger { outline: none; }
    .trigger {
      display: flex;
      align-items: center;
      gap: 8px;
      box-sizing: border-box;
      min-height: 44px;
      padding: 0 12px;
      border-radius: var(--r-s, 4px);
      background: var(--paper, #fff);
      cursor: pointer;
      -webkit-user-select: none;
      user-select: none;
    }
    .text { flex: 1; overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
  `,
})
export class SelectComponent implements BrandingComponent, AfterContentInit, OnDestroy {
  @ViewChild(SelectDropdown, { static: true }) protected dropdown!: SelectDropdown;
  @ViewChild("trigger", { static: true }) private trigger!: ElementRef<HTMLElement>;
  /**
   * Signals, because they change from a window listener and from microtasks too, and the trigger's
   * text and ARIA attributes must follow.
   */
  private readonly chosen = signal<OptionComponent | null>(null);
  private readonly highlighted = signal<OptionComponent | null>(null);
  private readonly isOpen = signal(false);
  /**
   * Kept in a field because removeEventListener needs the very function that was added.
   */
  private readonly keyListener = (event: KeyboardEvent) => this.handleKeyDown(event);
  private isDisabled = false;

  /**
   * Projected options exist even while the list is closed, so the trigger can show a choice before
   * the first opening.
   */
  @ContentChildren(OptionComponent, { descendants: true })
  options = new QueryList<OptionComponent>();

  /** The list stands in the middle of the screen, and arrows and letters don't move in it. */
  @Input() fullscreen = false;
  @Input() svgImageUrl = inject(UrlResolver).resolve("images/select_arrow.svg");
  /** What is chosen here, for screen readers. */
  @Input() label = i18n("vrxUi.select.label");
  @Output() readonly isOverlayOpen = new EventEmitter<boolean>();
  /** Emits for the user's choice and for one that an option's `selected` binding makes. */
  @Output() readonly selectedOptionChange = new EventEmitter<OptionChangeEvent>();

  constructor() {
    // A parent's constructor runs before those of the options inside it, so they find the select
    // already registered.
    inject(SelectOptionsService).registerSelectComponent(this);
  }

  get disabled(): boolean {
    return this.isDisabled;
  }

  @Input()
  set disabled(disabled: boolean) {
    this.isDisabled = disabled;
    // An input can be set before the view query has filled `dropdown`, hence the optional call.
    if (disabled) this.dropdown?.close();
  }

  get selectedOption(): OptionComponent | null {
    return this.chosen();
  }

  get preselectedOption(): OptionComponent | null {
    return this.highlighted();
  }

  get overlayOpened(): boolean {
    return this.isOpen();
  }

  ngAfterContentInit(): void {
    // `changes` reports later sets only: the query was first filled before this hook ran.
    this.options.changes.subscribe(() => {
      const options = this.options.toArray();
      for (const state of [this.chosen, this.highlighted]) {
        // Removed options are forgotten before a new choice is looked for, so that none of them is
        // reported as the previous one here. If no remaining option is selected, the trigger goes
        // blank without an event.
        state.update((option) => (option && options.includes(option) ? option : null));
      }
      this.selectPreselectedOption(options);
    });
  }

  ngOnDestroy(): void {
    // An open list would otherwise outlive the select, together with its key listener on the
    // window.
    this.dropdown.close();
  }

  selectOption(option: OptionComponent): void {
    // Choosing the present option again gives no event but still closes the list.
    const change = this.choose(option);
    if (change) this.selectedOptionChange.emit(change);
    this.dropdown.close();
  }

  /** Takes a choice that a binding has made, and reports it once the screen's check is over. */
  adoptOption(option: OptionComponent): void {
    const change = this.choose(option);
    if (!change) return;
    queueMicrotask(() => {
      // Another choice may have come before this microtask. If one check adopts A and then B, only
      // B is reported, with A as its previous option.
      if (option !== this.selectedOption) return;
      this.selectedOptionChange.emit(change);
      this.dropdown.close();
    });
  }

  selectPreselectedOption(options: readonly OptionComponent[]): void {
    // The first selected option wins; if there is none, the present choice stays.
    const option = options.find(({ selected }) => selected);
    if (option) this.adoptOption(option);
  }

  preselectOption(option: OptionComponent): void {
    if (option === this.preselectedOption) return;
    this.highlight(option);
    option.scrollIntoView();
  }

  /** Gets every key while the list is open. */
  handleKeyDown(event: KeyboardEvent): void {
    if (this.disabled || this.fullscreen) return;
    // Comes before the key is looked at, so keys without a branch below are consumed as well.
    consume(event);
    const { key } = event;
    // Matches one ASCII letter, digit or underscore; the anchors keep names such as "Enter" out.
    // Lower case makes A and a search alike.
    if (/^\w$/.test(key)) this.selectItemWithCharacter(key.toLowerCase());
    else if (key === "ArrowUp") this.selectItem(-1);
    else if (key === "ArrowDown") this.selectItem(1);
    else if (key === "Escape") this.handleCancel();
    else if (key === "Enter") this.handleClose();
  }

  selectItem(step: 1 | -1): void {
    this.preselectNeighbour(this.options.toArray(), step);
  }

  selectItemWithCharacter(character: string): void {
    // Repeating a letter walks through its matches: from Banana, a gives Apple, then avocado, then
    // Apple again. Without a match the highlight stays where it is.
    const candidates = this.options.filter(({ viewValue }) =>
      viewValue.trim().toLowerCase().startsWith(character),
    );
    this.preselectNeighbour(candidates, 1);
  }

  handleClose(): void {
    // Nothing is highlighted if the list opened without a choice and no option has been
    // preselected since; Enter then just closes it.
    if (this.preselectedOption) this.selectOption(this.preselectedOption);
    else this.dropdown.close();
  }

  handleCancel(): void {
    this.highlight(this.selectedOption);
    this.dropdown.close();
  }

  handleOverlayOpen(isOpen: boolean): void {
    this.isOpen.set(isOpen);
    if (isOpen) {
      // Each opening starts from the present choice, wherever the highlight was left.
      this.highlight(this.selectedOption);
      // Capturing on the window gets the keys before the focused element does, as focus stays on
      // the trigger while a dropdown is open.
      addEventListener("keydown", this.keyListener, true);
    } else {
      removeEventListener("keydown", this.keyListener, true);
    }
    this.isOverlayOpen.emit(isOpen);
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    return {
      "": { border: `1px solid ${theme.uiBorderColor}`, color: theme.uiFontColorDark },
      "ui-svg-icon": iconColor(theme.uiSelectionColor),
    };
  }

  /** Only Space opens the full-screen list. */
  protected handleEnter(event: Event): void {
    if (this.fullscreen) event.preventDefault();
  }

  protected toggle(): void {
    if (this.disabled) return;
    // Must precede the toggle: opening in full screen moves the focus to an option, and focusing
    // the trigger afterwards would take it away again.
    this.trigger.nativeElement.focus({ preventScroll: true });
    this.dropdown.toggle();
  }

  private choose(currentOption: OptionComponent): OptionChangeEvent | null {
    const previousOption = this.selectedOption;
    if (currentOption === previousOption) {
      // Its binding may have turned false while no other option became true.
      currentOption.selected = true;
      return null;
    }
    // Set before the flags, so that code reacting to a flag already finds the new choice and has
    // nothing more to adopt.
    this.chosen.set(currentOption);
    if (previousOption) previousOption.selected = false;
    currentOption.selected = true;
    return { currentOption, previousOption };
  }

  private highlight(option: OptionComponent | null): void {
    // Clearing comes first, so that highlighting the same option again leaves its flag true.
    if (this.preselectedOption) this.preselectedOption.preselected = false;
    if (option) option.preselected = true;
    this.highlighted.set(option);
  }

  /** Goes round; starts at the first where the highlight is not among the options. */
  private preselectNeighbour(options: readonly OptionComponent[], step: number): void {
    const index = options.indexOf(this.preselectedOption!);
    // With three options, a step down from index 2 gives 3 % 3 = 0. A step up from 0 gives -1,
    // which `at` reads as the last. An empty list yields undefined, and nothing happens.
    const next = options.at(index < 0 ? 0 : (index + step) % options.length);
    if (next) this.preselectOption(next);
  }
}
