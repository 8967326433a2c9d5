import { Component, computed, input, output } from "@angular/core";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

/** The preset effects of the picture editor, each with a sample of what it does. */
@downgrade()
@Component({
  selector: "picture-editor-effects",
  imports: [AssetUrlPipe, MessagePipe],
  template: `
    @for (effect of effects(); track effect.title) {
      @let isSelected = effect.title === selectedEffect();
      <button type="button" [class]="effect.name" [class.selected]="isSelected"
        [attr.aria-pressed]="isSelected" (click)="onSelect.emit(effect.title)">
        <img alt="" [src]="'images/photoeditor/photoeffectpreview/' + effect.name + '.jpg' | assetUrl" />
        {{ "app.pictureEditor.defaultFilter." + effect.name | message }}
      </button>
    }
  `,
  styles: `
    :host { display: grid; grid-template-columns: repeat(auto-fill, minmax(72px, 1fr)); gap: var(--s3); }
    button { display: flex; flex-direction: column; gap: var(--s1); border-radius: var(--r-s); font-size: var(--t12); }
    img { width: 100%; aspect-ratio: 4 / 3; border-radius: var(--r-s); background: var(--ground); }
    .selected { font-weight: 500; }
    .selected > img { box-shadow: 0 0 0 2px var(--paper), 0 0 0 4px var(--select); }
  `,
})
export class PictureEditorEffects {
  /** By their titles. */
  readonly availableEffects = input<Readonly<Record<string, unknown>>>();
  readonly selectedEffect = input<string | null>();
  readonly onSelect = output<string>();

  protected readonly effects = computed(() =>
    Object.keys(this.availableEffects() ?? {}).map((title) => ({
      title,
      name: title.replace(/\s/g, "").toLowerCase(),
    })),
  );
}
