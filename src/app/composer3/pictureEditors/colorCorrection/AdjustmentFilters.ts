import { Component, DestroyRef, effect, inject, signal, untracked } from "@angular/core";
import { ButtonComponent } from "@/vrx-ui/button/ButtonComponent";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { capitalize } from "@/zirca/string";
import { AssetUrlPipe } from "../../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { RangeSlider } from "../../../shared/sliders/RangeSlider";
import { listen } from "../../leftMenu/editorState";
import { PictureEditor } from "../PictureEditor";
import { ResetLabel } from "../ResetLabel";
import {
  AdjustmentFiltersService,
  type ColorCorrectionOption,
  colorCorrectionOptions,
} from "./AdjustmentFiltersService";

/** In milliseconds. Filtering a picture takes too long to do it at each step of a slider. */
const REST_TIME = 200;

/** Brightness, saturation and contrast. The sliders change a copy; the picture follows when they rest or are let go. */
@Component({
  selector: "adjustment-filters",
  imports: [
    AssetUrlPipe,
    ButtonComponent,
    MessagePipe,
    RangeSlider,
    ResetLabel,
    SvgIconComponent,
    TapDirective,
  ],
  template: `
    <div class="sliders" (click)="apply()" (touchend)="apply()" (keyup)="apply()" (document:mouseup)="apply()">
      @for (row of rows; track row.id) {
        @let option = colorCorrection().getOption(row.id);
        <div class="row" [class.withIcon]="isPortrait()">
          @if (isPortrait()) {
            <ui-svg-icon [imageUrl]="row.icon | assetUrl" [size]="24" />
          } @else {
            <div class="label" aria-hidden="true">{{ row.labelKey | message }} <b>{{ option.getValue() }}</b></div>
          }
          <range-slider
            [attr.aria-label]="row.labelKey | message"
            [min]="option.getMinValue()"
            [max]="option.getMaxValue()"
            [step]="option.getStepping()"
            [value]="option.getValue()"
            (valueChange)="move(row.id, $event)"
          />
        </div>
      }
    </div>
    @if (isDesktop()) {
      <div class="actionBar">
        <button type="button" uiButton (uiTap)="revertAdjustmentFilter()"><reset-label /></button>
      </div>
    }
  `,
  styleUrl: "../../leftMenu/leftMenu.css",
  styles: `
    .sliders { padding: var(--s3) var(--s4); }
    .withIcon { display: flex; align-items: center; gap: var(--s2); }
    .label { display: flex; justify-content: space-between; padding-inline: 5%; }
    range-slider { touch-action: pan-y; }
    @media (max-width: 767px), (max-height: 424px) { .sliders { margin-block: auto; } }
  `,
})
export class AdjustmentFilters extends PictureEditor {
  private readonly service = inject(AdjustmentFiltersService);
  /** Runs while the copy holds a value that the picture lacks. */
  private timer?: number;

  protected readonly rows = colorCorrectionOptions.map((id) => ({
    id,
    labelKey: `app.pictureEditor.${id}.label`,
    icon: `images/photoeditor/color${capitalize(id)}`,
  }));
  protected readonly colorCorrection = signal(this.service.createDefaultColorCorrection());

  constructor() {
    super();
    effect(() => {
      this.selectedPicture();
      untracked(() => this.updateColorCorrection());
    });
    listen(
      () => [this.composer()?.getEditor()?.getTransactionManager()?.onChange],
      () => this.updateColorCorrection(),
    );
    listen(
      () => [this.selectedPicture() && this.service.onChange],
      () => {
        this.onExecute.emit();
        this.updateColorCorrection();
      },
    );
    inject(DestroyRef).onDestroy(() => this.stopWaiting());
  }

  revertAdjustmentFilter(): void {
    this.service.revertColorCorrection(this.selectedPicture() ?? null);
  }

  protected move(id: ColorCorrectionOption, value: number): void {
    const correction = this.colorCorrection().clone();
    this.service.setColorCorrectionFilterValues(correction, { [id]: value });
    this.colorCorrection.set(correction);
    this.stopWaiting();
    this.timer = window.setTimeout(() => this.apply(), REST_TIME);
  }

  protected apply(): void {
    if (this.timer === undefined) return;
    this.stopWaiting();
    const picture = this.selectedPicture();
    if (picture) this.service.applyColorCorrection(picture, this.colorCorrection());
  }

  private updateColorCorrection(): void {
    this.stopWaiting();
    const filter = this.service.getColorCorrectionFilter(this.selectedPicture() ?? null);
    this.colorCorrection.set(filter?.clone() ?? this.service.createDefaultColorCorrection());
  }

  private stopWaiting(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
