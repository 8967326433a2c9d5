/*
 * Lets the curation settings be edited in a form that is derived from the default settings. Their
 * two levels become fieldsets and inputs, and the same names serve as control names and message
 * keys. The store's settings flow into the form through a subscription, and submitting writes the
 * form's value back to the store. Both reset buttons change the form alone.
 */
import { Location } from "@angular/common";
import { Component, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { PrimaryLogo } from "../../../composer3/title/PrimaryLogo";
import { SharedModule } from "../../../shared/SharedModule";
import { CurationSettingsStore } from "../service/CurationSettingsStore";
import { type CurationSettings, defaultCurationSettings } from "../service/curationSettings";

/**
 * Built once from the defaults: a setting added there gets its input without a change here.
 * Booleans become checkboxes, other values number inputs.
 */
const groups = Object.entries(defaultCurationSettings).map(([name, values]) => ({
  name,
  fields: Object.entries(values).map(([key, value]) => ({
    key,
    isSwitch: typeof value === "boolean",
  })),
}));

@Component({
  selector: "curation-settings-form",
  imports: [PrimaryLogo, ReactiveFormsModule, SharedModule],
  template: `
    <main-navigation><primary-logo class="main-navigation-left" /></main-navigation>
    <div class="tools">
      <button type="button" class="bar-button" [title]="'app.curation.back' | message" (click)="location.back()">
        <ui-svg-icon [imageUrl]="'images/head_back_thin' | assetUrl" [size]="24" />
      </button>
      <h1>{{ "app.curation.settings.title" | message }}</h1>
    </div>
    <form class="body" [formGroup]="form" (ngSubmit)="onSubmit()">
      @for (group of groups; track group) {
        <fieldset [formGroupName]="group.name">
          <legend>{{ "app.curation.settings." + group.name | message }}</legend>
          @for (field of group.fields; track field) {
            <label>
              {{ "app.curation.settings." + field.key | message }}
              @if (field.isSwitch) {
                <input type="checkbox" [formControlName]="field.key" />
              } @else {
                <input type="number" step="any" [formControlName]="field.key" />
              }
            </label>
          }
        </fieldset>
      }
      <button type="submit" class="btn" [disabled]="form.invalid || form.pristine">{{ "app.curation.settings.submit" | message }}</button>
      <button type="button" class="btn quiet" (click)="resetChanges()">{{ "app.curation.settings.resetChanges" | message }}</button>
      <button type="button" class="btn quiet" (click)="resetToDefault()">{{ "app.curation.settings.resetToDefault" | message }}</button>
    </form>
  `,
  styleUrl: "./screen.css",
  styles: `
    form { display: grid; align-content: start; gap: var(--s3); padding: var(--s4); overflow-y: auto; }
    fieldset { margin: 0; padding: var(--s3) var(--s4); border: 0; border-radius: var(--r-m); background: var(--paper); }
    legend { float: left; width: 100%; padding: 0; font-weight: 500; }
    label { clear: left; display: flex; align-items: center; justify-content: space-between; gap: var(--s4); min-height: 56px; }
    [type="number"] { flex: none; width: 5em; }
  `,
})
export class CurationSettingsForm {
  protected readonly location = inject(Location);
  private readonly store = inject(CurationSettingsStore);
  /**
   * The settings last received from the store, to which resetChanges goes back.
   */
  private snapshot = defaultCurationSettings;

  protected readonly groups = groups;
  readonly form = new FormGroup(
    Object.fromEntries(
      groups.map(({ name, fields }) => {
        // Starts as null and is filled by the subscription. "Required" rejects an emptied number
        // input, whose value is null, but accepts false, so a switch may be off.
        const controls = fields.map(({ key }) => [key, new FormControl(null, Validators.required)]);
        return [name, new FormGroup(Object.fromEntries(controls))];
      }),
    ),
  );

  constructor() {
    // takeUntilDestroyed without an argument needs the injection context of the constructor. New
    // settings from the store overwrite unsaved input.
    this.store.settings$.pipe(takeUntilDestroyed()).subscribe((settings) => {
      // Must come first, since resetChanges fills the form from it.
      this.snapshot = settings;
      this.resetChanges();
    });
  }

  onSubmit(): void {
    console.log("New Settings: ", this.form.value);
    // The controls have the names and nesting of the defaults, which is what makes the cast hold.
    // The button is disabled while a field is empty, so no null gets here by it.
    this.store.settings = this.form.value as CurationSettings;
  }

  resetChanges(): void {
    // A reset also makes the form pristine, which disables the submit button until the next
    // change.
    this.form.reset(this.snapshot);
  }

  resetToDefault(): void {
    this.form.reset(defaultCurationSettings);
    // The reset has left the form pristine, but the defaults still have to be submitted to take
    // effect. Marked as dirty, the form enables the button.
    this.form.markAsDirty();
  }
}
