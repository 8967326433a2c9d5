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

  /** The list itself, in which the screens change the selection. */
  get pictures(): CurationPicture[] {
    return this.current.value;
  }

  set pictures(pictures: CurationPicture[]) {
    this.current.next(clone(pictures, true));
  }
}
