import { Directive, ElementRef, inject, input, numberAttribute } from "@angular/core";

/** A grid of equal cells. */
@Directive({
  selector: "[ui-grid]",
  exportAs: "gridContainer",
  host: {
    "[style.display]": "'grid'",
    "[style.grid-auto-rows]": "'1fr'",
    "[style.grid-template-columns]": "'repeat(' + gridElementsPerGroup() + ',1fr)'",
    "[style.grid-gap.px]": "gridGapSize()",
  },
})
export class GridContainer {
  /** The number of columns. */
  readonly gridElementsPerGroup = input(3, { transform: numberAttribute });
  /** Pixels. */
  readonly gridGapSize = input(4, { transform: numberAttribute });
  readonly nativeElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
}
