import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  Input,
  ViewChild,
  ViewEncapsulation,
} from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { isTouchDevice$ } from "../responsive/Breakpoint";

export const GRID_DEFAULT_OPTIONS = { elementsPerGroup: 2, gapSize: 0, orientation: "vertical" };
export const GRID_CONTAINER_CLASS_NAME = "uiGridContainer";
export const GRID_HORIZONTAL_CLASS_NAME = "uiGridHorizontal";
export const GRID_VERTICAL_CLASS_NAME = "uiGridVertical";

/** Lays its items out in equal columns that scroll down, or in one row that scrolls sideways. */
@Component({
  selector: "ui-grid",
  exportAs: "uiGrid",
  changeDetection: ChangeDetectionStrategy.OnPush,
  encapsulation: ViewEncapsulation.None,
  host: { "[class]": "orientationClass" },
  template: `
    <div
      #gridContainer
      class="uiGridContainer"
      [class]="orientationClass"
      [class.isTouchDevice]="isTouchDevice()"
      [style.--gapSize.px]="gapSize"
      [style.--columns]="elementsPerGroup"
    >
      <ng-content />
    </div>
  `,
  styles: `
    :where(ui-grid) { display: block; overflow: auto; }
    .uiGridContainer { padding: var(--gapSize); }
    .uiGridContainer.uiGridVertical {
      display: grid;
      grid-template-columns: repeat(var(--columns), minmax(0, 1fr));
      gap: var(--gapSize);
    }
    .uiGridContainer.uiGridHorizontal { display: flex; flex: 1; }
    .uiGridContainer.uiGridHorizontal > * { flex-shrink: 0; margin-right: var(--gapSize); }
    /* Keeps the last margin visible when the row scrolls. */
    .uiGridContainer.uiGridHorizontal::after { content: ""; flex: 0 0 1px; }
    /* Leaves a strip in which a finger can scroll past draggable items. */
    @supports not (touch-action: pan-x) {
      .isTouchDevice.uiGridHorizontal { padding-bottom: calc(var(--gapSize) + 32px); }
    }
    @supports not (touch-action: pan-y) {
      .isTouchDevice.uiGridVertical { padding-right: calc(var(--gapSize) + 40px); }
    }
  `,
})
export class GridComponent {
  @Input("uiGridElementsPerGroup") elementsPerGroup = GRID_DEFAULT_OPTIONS.elementsPerGroup;
  @Input("uiGridGapSize") gapSize = GRID_DEFAULT_OPTIONS.gapSize;
  @Input("uiGridOrientation") orientation = GRID_DEFAULT_OPTIONS.orientation;
  @ViewChild("gridContainer", { static: true }) gridContainer!: ElementRef<HTMLElement>;

  protected readonly isTouchDevice = toSignal(isTouchDevice$);

  protected get orientationClass(): string {
    return this.orientation === "horizontal"
      ? GRID_HORIZONTAL_CLASS_NAME
      : GRID_VERTICAL_CLASS_NAME;
  }
}
