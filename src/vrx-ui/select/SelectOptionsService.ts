import { Injectable } from "@angular/core";
import type { SelectComponent } from "./SelectComponent";

/** Each select provides one, through which its options find it. */
@Injectable()
export class SelectOptionsService {
  selectComponent: SelectComponent | null = null;

  registerSelectComponent(select: SelectComponent): void {
    this.selectComponent = select;
  }
}
