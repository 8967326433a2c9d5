import { Component, computed, input } from "@angular/core";

/** Shows the drawing at an address that the caller has resolved; the ending ".svg" may be left out. */
@Component({
  selector: "ui-svg-icon",
  template: `<img [src]="source()" alt="" />`,
})
export class SvgIcon {
  readonly imageUrl = input.required<string>();
  readonly source = computed(() => this.imageUrl().replace(/(\.svg)?$/, ".svg"));
}
