import { Component, computed, inject, input } from "@angular/core";
import { UrlResolver } from "./UrlResolver";

/** Shows the drawing that lies at the given path, without its ending. */
@Component({
  selector: "ui-svg-icon",
  template: `<img [src]="source()" alt="" />`,
})
export class SvgIcon {
  private readonly urls = inject(UrlResolver);
  readonly imageUrl = input.required<string>();
  readonly source = computed(() => this.urls.resolve(`${this.imageUrl()}.svg`));
}
