import { Injectable } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import type { Asset } from "@/picture/curationBridge";
import { clone } from "@/zirca/object";

export interface CurationPicture {
  readonly isSelectable: boolean;
  isSelected: boolean;
  readonly asset: Asset;
}

/** The pictures among which the user chooses. */
@Injectable({ providedIn: "root" })
export class CurationPictureStore {
  private readonly current = new BehaviorSubject<CurationPicture[]>([]);
  readonly pictures$ = this.current.asObservable();
  private shown: readonly boolean[] = [];
  /** What the user has changed. It outlives a way back to the events, but not a new book, which begins without any. */
  readonly choice = new Map<string, boolean>();

  /** The list itself, in which the screens change the selection. */
  get pictures(): CurationPicture[] {
    return this.current.value;
  }

  set pictures(pictures: CurationPicture[]) {
    for (const [index, { asset, isSelected }] of this.pictures.entries())
      if (isSelected !== this.shown[index]) this.choice.set(asset.vrimage.id, isSelected);
    const next = clone(pictures, true);
    for (const picture of next)
      picture.isSelected = this.choice.get(picture.asset.vrimage.id) ?? picture.isSelected;
    this.shown = next.map(({ isSelected }) => isSelected);
    this.current.next(next);
  }
}
