import { Component, inject, model } from "@angular/core";
import { SharedModule } from "../../../../shared/SharedModule";
import { LoadAssetImagePipe } from "../../sdk/LoadAssetImagePipe";
import { CurationPictureStore } from "../../service/CurationPictureStore";

/** One picture as large as it fits, to judge it by. */
@Component({
  selector: "curation-single-picture-selection",
  imports: [LoadAssetImagePipe, SharedModule],
  template: `
    @let picture = store.pictures[index()];
    <div class="body">
      @if (picture.asset | loadAssetImage: "fit-in" : 100 : 100 | async; as url) {
        <img [alt]="picture.asset.vrimage.name" [src]="url" />
      }
    </div>
    <div class="bottom">
      <button type="button" class="bar-button" [title]="'app.curation.pictureSelection.previous' | message" [disabled]="index() === 0" (click)="index.set(index() - 1)">
        <ui-svg-icon [imageUrl]="'images/head_back_thin' | assetUrl" [size]="24" />
      </button>
      <label>
        <input type="checkbox" [disabled]="!picture.isSelectable" [(ngModel)]="picture.isSelected" />
        {{ "app.curation.pictureSelection.keep" | message }}
      </label>
      <button type="button" class="bar-button" [title]="'app.curation.pictureSelection.next' | message" [disabled]="index() === store.pictures.length - 1" (click)="index.set(index() + 1)">
        <ui-svg-icon [imageUrl]="'images/forward_thin' | assetUrl" [size]="24" />
      </button>
    </div>
  `,
  styleUrl: "../screen.css",
  styles: `
    :host, img { position: absolute; inset: 0; }
    label { display: flex; align-items: center; gap: var(--s2); min-height: 44px; }
    img { width: 100%; height: 100%; background: var(--ink); object-fit: contain; }
  `,
})
export class SinglePictureSelection {
  protected readonly store = inject(CurationPictureStore);
  readonly index = model(0);
}
