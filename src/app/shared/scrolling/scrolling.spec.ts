import { CdkVirtualScrollViewport } from "@angular/cdk/scrolling";
import { Component, viewChild } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { afterEach, describe, expect, it } from "vitest";
import { find, findAll, render } from "@/vrx-ui/testing/driver";
import { NumberLine } from "./NumberLine";
import { ScrollingModule } from "./ScrollingModule";

it.each([
  [[10, 20, 30], 10, [1, 10, 2, 30]],
  [[10, 20, 30], -5, [0, 0, 1, 10]],
  [[10, 20, 30], 75, [2, 30, 3, 60]],
  [[10, 0, 10], 10, [2, 10, 3, 20]],
  [[], 500, [0, 0, 0, 0]],
])("among the sizes %j, position %d lies in %j", (sizes, position, expected) => {
  const line = new NumberLine();
  line.update(sizes);
  const { previous, next } = line.findNeighbors(position);
  expect([previous.index, previous.position, next.index, next.position]).toEqual(expected);
});

const numbers = (length: number) => Array.from({ length }, (_, index) => index);
const shown = () => findAll(".item").map((item) => Number(item.textContent));

@Component({
  imports: [CdkVirtualScrollViewport, ScrollingModule],
  template: `
    <cdk-virtual-scroll-viewport style="height: 100px" [fixedSizes]="sizes">
      <div *customVirtualFor="let row of rows" class="item" [style.height.px]="sizes[row]">{{ row }}</div>
    </cdk-virtual-scroll-viewport>
  `,
})
class List {
  rows: number[] | null = numbers(10_000);
  sizes = numbers(10_000).map((row) => 30 + (row % 3) * 10);
}

@Component({
  imports: [CdkVirtualScrollViewport, ScrollingModule],
  template: `
    <cdk-virtual-scroll-viewport style="height: 200px" gridScroll [gridContainer]="grid">
      <div ui-grid #grid="gridContainer" [gridElementsPerGroup]="4" [gridGapSize]="10">
        <div *customVirtualFor="let cell of cells" class="item" style="height: 40px">{{ cell }}</div>
      </div>
    </cdk-virtual-scroll-viewport>
  `,
})
class Grid {
  readonly cells = numbers(1001);
  readonly viewport = viewChild.required(CdkVirtualScrollViewport);
}

describe("virtual scrolling", () => {
  afterEach(() => TestBed.resetTestingModule());

  it("keeps few of 10,000 rows in the page, reaches the last, and can be emptied there", async () => {
    const { set } = render(List);
    await expect.poll(shown).toEqual(numbers(8));
    const viewport = find("cdk-virtual-scroll-viewport");
    viewport.scrollTop = 1e6;
    await expect.poll(() => shown().at(-1)).toBe(9999);
    expect(shown().length).toBeLessThan(12);
    const bottom = (element?: Element) => element?.getBoundingClientRect().bottom;
    await expect.poll(() => bottom(findAll(".item").at(-1))).toBe(bottom(viewport));
    set({ rows: null, sizes: [] });
    await expect.poll(shown).toEqual([]);
  });

  it("brings the row of a grid's cell to the top, also when asked before anything is rendered", async () => {
    render(Grid).screen.viewport().scrollToIndex(602);
    const top = (element?: Element) => element?.getBoundingClientRect().top;
    const cell = () => findAll(".item").find((item) => item.textContent === "602");
    await expect.poll(() => top(cell())).toBe(top(find("cdk-virtual-scroll-viewport")));
    expect(shown().length).toBeLessThan(60);
  });
});
