import { coerceArray, coerceNumberProperty } from "@angular/cdk/coercion";
import { type CdkVirtualScrollViewport, VIRTUAL_SCROLL_STRATEGY } from "@angular/cdk/scrolling";
import { Directive, inject, input, type OnChanges } from "@angular/core";
import { NumberLine } from "./NumberLine";
import { type ViewportLayout, ViewportStrategy } from "./ViewportStrategy";

/** For items whose sizes differ, and are known. It renders those within `maxBuffer` pixels of what can be seen. */
export class FixedSizesVirtualScrollStrategy extends ViewportStrategy {
  private readonly positions = new NumberLine();

  constructor(
    fixedSizes: readonly number[],
    private minBuffer: number,
    private maxBuffer: number,
  ) {
    super();
    this.positions.update(fixedSizes);
  }

  updateStrategySettings(sizes: readonly number[], minBuffer: number, maxBuffer: number): void {
    const isResized = this.positions.updateIfChanged(sizes);
    if (!isResized && minBuffer === this.minBuffer && maxBuffer === this.maxBuffer) return;
    this.minBuffer = minBuffer;
    this.maxBuffer = maxBuffer;
    this.updateRenderedRange();
  }

  protected layOut(viewport: CdkVirtualScrollViewport): ViewportLayout {
    const { positions, maxBuffer } = this;
    const scrolled = viewport.measureScrollOffset();
    const first = positions.findNeighbors(scrolled - maxBuffer).previous;
    return {
      totalSize: positions.getLastPosition(),
      start: first.index,
      end: positions.findNeighbors(scrolled + viewport.getViewportSize() + maxBuffer).next.index,
      offset: first.position,
      firstVisible: positions.findNeighbors(scrolled).previous.index,
    };
  }
}

const toPixels = (value: unknown) => coerceNumberProperty(value);

@Directive({
  selector: "cdk-virtual-scroll-viewport[fixedSizes]",
  providers: [
    {
      provide: VIRTUAL_SCROLL_STRATEGY,
      useFactory: () => inject(FixedSizesVirtualScroll).strategy,
    },
  ],
})
export class FixedSizesVirtualScroll implements OnChanges {
  readonly fixedSizes = input([], { transform: (sizes: number | number[]) => coerceArray(sizes) });
  readonly minBufferPx = input(100, { transform: toPixels });
  readonly maxBufferPx = input(200, { transform: toPixels });
  readonly strategy = new FixedSizesVirtualScrollStrategy([], 100, 200);

  ngOnChanges(): void {
    this.strategy.updateStrategySettings(this.fixedSizes(), this.minBufferPx(), this.maxBufferPx());
  }
}
