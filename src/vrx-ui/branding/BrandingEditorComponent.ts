/*
 * Lists the current theme as one input per key, with colour pickers for colours and text fields
 * for sizes, and writes each change back to `BrandingService`. The service then publishes a new
 * theme, which returns here through a signal and redraws the list. The toggle starts a timed run
 * that pushes changing colours through the same path for all colour keys at once and puts the
 * former values back at the end.
 */
import { Component, computed, inject, signal } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { ToggleButtonComponent } from "../button/ToggleButtonComponent";
import { BrandingService } from "./BrandingService";
import { readColor } from "./colors";

const ANIMATION_COLORS = [
  "#ff0000",
  "#0000ff",
  "#00ff00",
  "#ffff00",
  "#ff9900",
  "#000000",
  "#ffffff",
];

/** A developer's tool: edits the theme live, and flashes its colours to show what each of them reaches. */
@Component({
  selector: "ui-branding-editor",
  imports: [ToggleButtonComponent],
  template: `
    <ui-toggle-button
      uiLabel="animate all branding values"
      [value]="animatingActive()"
      (valueChange)="animateToggleValueChange($event)"
    />
    @for (entry of brandingEntries(); track entry.brandingKey) {
      <label>
        {{ entry.brandingKey }}
        <input
          #field
          [type]="isSizeKey(entry.brandingKey) ? 'text' : 'color'"
          [value]="isSizeKey(entry.brandingKey) ? entry.brandingValue : toPickerValue(entry.brandingValue)"
          (change)="changeBrandingEntry(entry.brandingKey, field.value)"
        />
      </label>
    }
  `,
  styles: `
    :host { display: flex; flex-direction: column; gap: 4px; }
    label { display: flex; align-items: center; justify-content: space-between; }
    input { box-sizing: border-box; width: 50px; }
  `,
})
export class BrandingEditorComponent {
  private readonly service = inject(BrandingService);
  /**
   * Works only with a source that emits on subscription, as a `BehaviorSubject` does; otherwise
   * `toSignal` throws.
   */
  private readonly theme = toSignal(this.service.branding$, { requireSync: true });
  private animation: Promise<unknown> | null = null;

  readonly animatingActive = signal(false);
  readonly brandingEntries = computed(() =>
    Object.entries(this.theme()).map(([brandingKey, brandingValue = ""]) => ({
      brandingKey,
      brandingValue,
    })),
  );

  changeBrandingEntry(key: string, newValue: string | undefined): void {
    this.service.addBranding({ [key]: newValue });
  }

  isSizeKey(name: string): boolean {
    return name.toUpperCase().includes("SIZE");
  }

  /** A running animation goes on to its end. A second one would take its colours for the theme's. */
  async animateToggleValueChange(active: boolean): Promise<void> {
    this.animatingActive.set(active);
    // Switching off and on again during a run ends up here; the first run then resets the toggle
    // when it finishes.
    if (!active || this.animation) return;
    this.animation = this.animationAllBrandingValues();
    await this.animation;
    this.animation = null;
    this.animatingActive.set(false);
  }

  animationAllBrandingValues(): Promise<unknown> {
    const keys = Object.keys(this.service.branding).filter(Boolean);
    return Promise.all(keys.map((key) => this.animateBrandingValue(key)));
  }

  async animateBrandingValue(name: string): Promise<void> {
    if (this.isSizeKey(name)) return;
    // Read before the first flash, or the animation would later restore one of its own colours.
    const original = this.service.branding[name];
    // Each key starts at a random colour and wraps round: from 5 the indexes are 5, 6, then 7 % 7
    // = 0.
    let position = Math.floor(Math.random() * ANIMATION_COLORS.length);
    const showNext = () =>
      this.changeBrandingEntry(name, ANIMATION_COLORS[position++ % ANIMATION_COLORS.length]);
    showNext();
    // With exact timers the colour changes at 300, 600 and so on to 3900 ms; the tick at 4200 ms
    // ends it, as 4200 is not below 4000.
    await this.repeatForDuration(showNext, 4000, 300);
    this.changeBrandingEntry(name, original);
  }

  repeatForDuration(repeater: () => void, durationMS: number, intervalMS: number): Promise<void> {
    const start = Date.now();
    return new Promise((resolve) => {
      const timer = setInterval(() => {
        if (Date.now() - start < durationMS) return repeater();
        clearInterval(timer);
        resolve();
      }, intervalMS);
    });
  }

  /** A colour field knows only six hexadecimal digits. */
  protected toPickerValue(color: string): string {
    return readColor(color).toRGB().toHTML();
  }
}
