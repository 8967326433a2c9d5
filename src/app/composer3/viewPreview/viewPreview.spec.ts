import { Component, viewChild } from "@angular/core";
import { provideNoopAnimations } from "@angular/platform-browser/animations";
import { describe, expect, it, onTestFinished, vi } from "vitest";
import type { View2D } from "@/composer/model/View2D";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { ViewImageLoader } from "@/composer/rendering/image/ViewImageLoader";
import { createProject } from "@/composer/testing/projects";
import { CachedImage } from "@/imagecache/CachedImage";
import { find, findAll } from "@/vrx-ui/testing/driver";
import { renderWidgets } from "../../shared/testing/widgets";
import { stub } from "../../testing/stub";
import { ListItemSizeConfiguration } from "./ListItemSizeConfiguration";
import { ViewPreview } from "./ViewPreview";
import { ViewPreviewService } from "./ViewPreviewService";

describe("the width of an overview's items", () => {
  const book = { listItemPreferredSize: 350, listItemMaxSize: 512 };
  const cards = { listItemPreferredSize: 235, listItemMaxSize: 350, minColumns: 2 };

  it.each([
    ["fills two columns", book, 982, 481],
    ["lets a single column exceed the maximum a little", book, 555, 545],
    ["splits it beyond that", book, 556, 268],
    ["falls below the preferred width in a narrow list", book, 282, 272],
    ["keeps the least number of columns", cards, 482, 231],
  ])("%s", (_, sizes, available, expected) => {
    expect(new ListItemSizeConfiguration(sizes).calculateBestItemSize(available, 10)).toBe(
      expected,
    );
  });
});

describe("waiting for previews", () => {
  function wait() {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const [service, done] = [new ViewPreviewService(), vi.fn()];
    service.awaitViewPreviewLoading().then(done);
    return { service, done };
  }

  it("ends when none begins", async () => {
    const { done } = wait();
    await vi.advanceTimersByTimeAsync(500);
    expect(done).toHaveBeenCalled();
  });

  it("lasts until the last one that began is drawn", async () => {
    const { service, done } = wait();
    const [first, second] = [{}, {}];
    await vi.advanceTimersByTimeAsync(200);
    service.addLoadingViewPreview(first);
    service.addLoadingViewPreview(second);
    service.removeLoadingViewPreview(first);
    await vi.advanceTimersByTimeAsync(5000);
    expect(done).not.toHaveBeenCalled();
    service.removeLoadingViewPreview(second);
    await vi.advanceTimersByTimeAsync(0);
    expect(done).toHaveBeenCalled();
  });
});

describe("a preview", () => {
  @Component({
    imports: [ViewPreview],
    template: `
      <view-preview
        style="width: 300px"
        [viewOrPage]="view"
        [renderSize]="300"
        [cartItem]="item"
        [warningType]="warningType"
        [generateViewLabel]="true"
      />
    `,
  })
  class Screen {
    readonly preview = viewChild.required(ViewPreview);
    readonly item = stub<CompositionCartItem>({ getPrintResolution: () => 10 });
    readonly views = createProject().getViewModels().getFirst("preview").getViews();
    view: View2D | null = null;
    warningType: "all" | "onlyQuality" = "onlyQuality";
  }
  const show = () => renderWidgets(Screen, { providers: [provideNoopAnimations()] });

  it("names its pages, and marks the empty ones only when all checks count", async () => {
    const { screen, set } = show();
    set({ view: screen.views[0] });
    expect(find(".label").textContent).toBe("Dos + Couverture");
    set({ view: screen.views.findLast((view) => view.getPages().length === 2) });
    await expect.poll(() => findAll("img").length).toBe(1);
    expect(find(".label").textContent).toMatch(/^(2 \+ 3|3 \+ 4)$/);
    expect(findAll(".warning")).toEqual([]);
    set({ warningType: "all" });
    expect(findAll(".warning").map(({ style }) => (style.left ? "left" : "right"))).toEqual([
      "left",
      "right",
    ]);
  });

  /** Drawings that the test finishes, in the order in which the preview asks for them. */
  function startDrawings(...names: string[]) {
    const loader = vi.spyOn(ViewImageLoader.prototype, "loadImage");
    onTestFinished(() => loader.mockRestore());
    return names.map((name) => {
      const cached = new CachedImage(name, 300);
      loader.mockReturnValueOnce(cached);
      return () => cached.finalize(Object.assign(new Image(), { src: `data:,${name}` }));
    });
  }

  it("is not finished or overwritten by an older rendering", async () => {
    const [finishFirst, finishSecond, finishLatest] = startDrawings("first", "second", "latest");
    const { screen, set } = show();
    for (const view of screen.views.slice(0, 3)) set({ view });

    finishFirst();
    await new Promise(requestAnimationFrame);
    expect(screen.preview().isLoading).toBe(true);
    finishLatest();
    finishSecond();
    await expect.poll(() => screen.preview().isLoading).toBe(false);
    expect(screen.preview().previewImage?.src).toBe("data:,latest");
  });

  it("shows a view that was drawn before at once", () => {
    const [finish] = startDrawings("drawn");
    finish();
    const { screen, set } = show();
    set({ view: screen.views[0] });
    expect(findAll("img, .placeholder").map(({ tagName }) => tagName)).toEqual(["IMG"]);
  });
});
