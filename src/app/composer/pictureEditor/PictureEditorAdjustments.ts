import {
  type AfterViewInit,
  Component,
  type ElementRef,
  inject,
  input,
  type OnDestroy,
  signal,
  viewChildren,
} from "@angular/core";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";

const isAdjustFilter = (filter: qem.picedit.Filter): filter is qem.picedit.AdjustFilter =>
  filter instanceof qem.picedit.AdjustFilter;

/** Brightness, contrast and saturation. Phones show one slider at a time. */
@downgrade()
@Component({
  selector: "picture-editor-adjustments",
  imports: [MessagePipe],
  template: `
    @if (isPhone) {
      <div class="tabs">
        @for (setting of settings; track setting.name) {
          @let isCurrent = setting.name === currentAdjustmentSetting();
          <button type="button" [class.active]="isCurrent" [attr.aria-pressed]="isCurrent"
            (click)="currentAdjustmentSetting.set(setting.name)">
            {{ "app.pictureEditor." + setting.name + ".button" | message }}
          </button>
        }
      </div>
    }
    @for (setting of settings; track setting.name) {
      <div class="setting" [hidden]="isPhone && setting.name !== currentAdjustmentSetting()">
        @if (!isPhone) {
          <p>{{ setting.labelKey | message }} <span class="secondary">{{ setting.value() }}</span></p>
        }
        <input #slider type="range" step="1" data-nuvel-ui="qem.ui.AdjustFilterSlider"
          [class]="setting.className" [attr.data-filter-name]="setting.option" />
      </div>
    }
  `,
  styles: `
    :host { display: flex; flex-direction: column; gap: var(--s3); }
    p { display: flex; align-items: baseline; justify-content: space-between; }
    .tabs { display: flex; }
    button { flex: auto; min-height: 44px; border-radius: var(--r-s); font-size: var(--t14); }
    .active { background: var(--accent-tint); color: var(--accent-strong); font-weight: 500; }
  `,
})
export class PictureEditorAdjustments implements AfterViewInit, OnDestroy {
  readonly pictureEditor = input.required<qem.picedit.PictureEditor>();

  protected readonly isPhone = inject(VistrelXApp).device === "phone";
  protected readonly currentAdjustmentSetting = signal("brightness");
  protected readonly settings = [
    { name: "brightness", option: "brighten", className: "adjustSliderBrighten" },
    { name: "contrast", option: "contrast", className: "adjustSliderContrast" },
    { name: "saturation", option: "saturation", className: "adjustSliderSaturation" },
  ].map((setting) => ({
    ...setting,
    labelKey: `app.pictureEditor.${setting.name}.label`,
    value: signal(0),
  }));

  private readonly inputs = viewChildren<ElementRef<HTMLElement>>("slider");
  private sliders: qem.ui.AdjustFilterSlider[] = [];
  /** Joins the picture's filters only once a slider has been moved. */
  private adjustFilter = new qem.picedit.AdjustFilter();

  ngAfterViewInit(): void {
    this.sliders = this.inputs().map(({ nativeElement }, index) => {
      const slider = nuvel.ui.get(nativeElement, qem.ui.AdjustFilterSlider)!;
      const { labelKey, value } = this.settings[index];
      slider.element.querySelector("[role=slider]")!.ariaLabel = nuvel.message(labelKey);
      slider.onChanged().add(() => value.set(slider.getValue()));
      slider.onChangeEnd().add(this.applyAdjustments, this);
      return slider;
    });
    this.pictureEditor().onSetup().add(this.updateAdjustmentFilter, this);
    this.updateAdjustmentFilter();
  }

  ngOnDestroy(): void {
    const editor = this.pictureEditor();
    if (!editor.isDestroyed()) editor.onSetup().remove(this.updateAdjustmentFilter, this);
    for (const slider of this.sliders) if (!slider.isDestroyed()) slider.destroy();
  }

  updateAdjustmentFilter(): void {
    this.adjustFilter =
      this.pictureEditor().getAllFilters().find(isAdjustFilter) ?? new qem.picedit.AdjustFilter();
    for (const [index, slider] of this.sliders.entries()) {
      slider.setFilter(this.adjustFilter);
      this.settings[index].value.set(slider.getValue());
    }
  }

  /** The filter keeps its place among the others, since their order changes the result. */
  applyAdjustments(): void {
    const filters = this.pictureEditor().getAllFilters();
    const index = filters.findIndex(isAdjustFilter);
    filters[index < 0 ? filters.length : index] = this.adjustFilter;
    this.pictureEditor().addFilters(filters);
  }
}
