import { Component, computed, Input, input, type OnDestroy, output } from "@angular/core";
import { ComposerModule } from "@/composer/screen/ComposerModule";
import type { Cropping } from "@/picture/Cropping";
import { ButtonComponent } from "@/vrx-ui/button/ButtonComponent";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { normalizeDegrees, toDegrees, toRadians } from "@/zirca/math";
import { AssetUrlPipe } from "../../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { CircularSlider } from "../../../shared/sliders/CircularSlider";
import { NumberSpinner } from "../../../shared/sliders/NumberSpinner";
import {
  type ComposerInput,
  followEditor,
  injectIsDesktop,
  injectIsPortrait,
  observe,
} from "../../leftMenu/editorState";
import { LeftMenuStyles } from "../../leftMenu/LeftMenuStyles";
import { ResetLabel } from "../ResetLabel";
import { getSelectedPictureElement } from "../selectedPicture";

/** Turns, mirrors and zooms the selected picture inside its element. */
@Component({
  selector: "cropping-editor",
  imports: [
    AssetUrlPipe,
    ButtonComponent,
    CircularSlider,
    ComposerModule,
    MessagePipe,
    NumberSpinner,
    ResetLabel,
    SvgIconComponent,
  ],
  hostDirectives: [LeftMenuStyles],
  templateUrl: "./CroppingEditor.html",
  styleUrl: "./CroppingEditor.css",
})
export class CroppingEditor implements OnDestroy {
  readonly composer = input<ComposerInput>();
  /** For the mirror and rotate buttons. */
  readonly commitOnExecute = input<boolean | null | undefined>(true);
  /** After a turn; a drag of the ring counts as one. */
  readonly onExecute = output();

  private readonly state = followEditor(this.composer);
  /** What each angle of a drag turns. */
  private startCropping: Cropping | null = null;

  protected readonly isDesktop = injectIsDesktop();
  protected readonly isPortrait = injectIsPortrait();
  private readonly rotation = observe(
    () => [this.state.editor()?.onSelectedElementsChange, this.state.composition()?.onChange],
    () => {
      const rotation = getSelectedPictureElement(this.state.editor())?.getCropRotation() ?? 0;
      return Math.round(normalizeDegrees(-toDegrees(rotation)));
    },
  );
  protected readonly shownRotation = computed(() => this.rotation() % 360);

  /** Whole degrees, clockwise, 360 just below a full turn. The picture turns against its crop. */
  get pictureRotation(): number {
    return this.rotation();
  }

  @Input()
  set pictureRotation(degrees: number) {
    const element = getSelectedPictureElement(this.state.editor());
    // Ring and field also report what they are shown, which would round the picture's angle.
    if (!element || degrees === this.shownRotation()) return;
    element.setCropRotation(toRadians(-degrees), this.startCropping);
    if (!this.startCropping) this.onExecute.emit();
  }

  /** Escape closes the panel also while the ring is held, and the turn would stay uncommitted. */
  ngOnDestroy(): void {
    if (this.startCropping) this.stopChange();
  }

  startChange(): void {
    this.startCropping = getSelectedPictureElement(this.state.editor())?.getCropping() ?? null;
  }

  stopChange(): void {
    this.startCropping = null;
    this.onExecute.emit();
  }

  protected blur({ currentTarget }: Event): void {
    (currentTarget as HTMLElement).blur();
  }
}
