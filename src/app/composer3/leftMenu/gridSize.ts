import { afterNextRender, computed, type Signal, signal } from "@angular/core";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { connectOutsideAngular } from "@/vrx-ui/pointer/presses";
import { Element } from "@/zirca-ui/Element";

/** A column is at least this many pixels wide, unless it is the only one. */
const MIN_COLUMN_WIDTH = 90;

export interface GridSize {
  readonly columns: number;
  readonly tileSize: number;
}

export function getGridSize(panelWidth: number, gap: number): GridSize {
  const width = Math.max(panelWidth - 2 * gap, MIN_COLUMN_WIDTH);
  const columns = Math.floor(width / MIN_COLUMN_WIDTH);
  return { columns, tileSize: width / columns - gap };
}

/** In pixels; 0 while the host is hidden. */
export function injectHostWidth(): Signal<number> {
  const host = injectHostElement();
  const width = signal(host.offsetWidth);
  const measure = () => width.set(host.offsetWidth);
  connectOutsideAngular(Element.from(host).onResize, measure);
  afterNextRender(measure);
  return width;
}

/** The square tiles that fill the width of the component being created. */
export function injectGridSize(gap: number): Signal<GridSize> {
  const width = injectHostWidth();
  return computed(() => getGridSize(width(), gap));
}
