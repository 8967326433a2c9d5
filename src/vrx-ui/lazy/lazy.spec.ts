import { Component } from "@angular/core";
import { expect, it, vi } from "vitest";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import type { CancelToken } from "@/zirca/async";
import { find, findAll, render } from "../testing/driver";
import { LazyLoadingContainerDirective } from "./LazyLoadingContainerDirective";
import { type ImageFactory, LazyLoadingImgDirective } from "./LazyLoadingImgDirective";

/** Shows two of its pictures, and has a third within its preload area. */
@Component({
  imports: [LazyLoadingContainerDirective, LazyLoadingImgDirective],
  template: `
    <div id="list" uiLazyLoadingContainer style="height: 190px; overflow: auto">
      @if (heading) {
        <img alt="" height="90" [uiLazyLoadingImg]="heading" />
      }
      @for (source of sources; track $index) {
        <div style="height: 100px">
          <img alt="" height="90" [uiLazyLoadingImg]="source" [uiLazyLoadingPreloadArea]="50" (uiLazyLoadingOnImageLoadEnd)="ends.push($event)" />
        </div>
      }
      <div id="holder" [uiLazyLoadingImg]="ofHolder"></div>
    </div>
  `,
})
class Screen {
  sources: (string | ImageFactory)[] = [];
  heading: ImageFactory | null = null;
  ofHolder: ImageFactory | null = null;
  readonly ends: string[] = [];
}

const PICTURE = "images/close.svg";
const loaded = () =>
  findAll("img").flatMap((image, index) => (image.hasAttribute("src") ? [index] : []));

it("loads of 500 thumbnails only the near ones", async () => {
  const { screen, set } = render(Screen);
  set({ sources: Array.from({ length: 500 }, () => async () => PICTURE) });
  await expect.poll(() => screen.ends).toHaveLength(3);
  find("#list").scrollTop = 30_000;
  await expect.poll(() => screen.ends).toHaveLength(7);
  expect(loaded()).toEqual([0, 1, 2, 299, 300, 301, 302]);
  expect(findAll("img + div")).toEqual([]);
});

it("loads from the top down, whatever was added last", async () => {
  const { set } = render(Screen);
  const started: string[] = [];
  const create = (name: string): ImageFactory => {
    return async () => {
      started.push(name);
      return PICTURE;
    };
  };
  set({ sources: [create("first"), create("second")] });
  set({ heading: create("heading") });
  await expect.poll(() => started).toEqual(["heading", "first", "second"]);
});

it("skips what was scrolled past while it waited, until it is back in sight", async () => {
  const { set } = render(Screen);
  let release: ((url: string) => void) | undefined;
  const slow: ImageFactory = () =>
    new Promise<string>((resolve) => {
      release = resolve;
    });
  set({ sources: [slow, ...Array.from({ length: 50 }, () => async () => PICTURE)] });
  await expect.poll(() => release).toBeDefined();
  find("#list").scrollTop = 3000;
  release?.(PICTURE);
  await expect.poll(loaded).toEqual([0, 29, 30, 31, 32]);
  find("#list").scrollTop = 0;
  await expect.poll(loaded).toEqual([0, 1, 2, 29, 30, 31, 32]);
});

it("runs one factory at a time; leaving cancels the rest and frees the queue", async () => {
  const { screen, set } = render(Screen);
  const started: CancelToken[] = [];
  const endless: ImageFactory = (token) => new Promise(() => started.push(token));
  set({ sources: [endless, endless, endless] });
  await expect.poll(() => started).toHaveLength(1);
  expect(findAll("img + div")).toHaveLength(3);

  set({ sources: [] });
  set({ sources: [async () => "data:,none"] });
  await expect.poll(() => screen.ends).toEqual(["error loading data:,none"]);
  expect(started.map(({ reason }) => reason !== undefined)).toEqual([true]);
});

it("asks again for pictures that failed once the connection may be back", async () => {
  const { screen, set } = render(Screen);
  let isOnline = false;
  const make = async () => {
    if (!isOnline) throw new Error("offline");
    return PICTURE;
  };
  vi.spyOn(console, "error").mockReturnValue();
  set({ sources: ["data:,none", make] });
  await expect
    .poll(() => [screen.ends.length, vi.mocked(console.error).mock.calls.length])
    .toEqual([1, 1]);
  isOnline = true;
  GlobalImageCache.getInstance().retry();
  await expect
    .poll(() => screen.ends.toSorted())
    .toEqual(["error loading data:,none", "error loading data:,none", PICTURE]);
});

it("replaces the picture in a holder that is no image", async () => {
  const { set } = render(Screen);
  for (const id of ["old", "new"]) {
    set({ ofHolder: async () => Object.assign(new Image(), { id }) });
    await expect.poll(() => findAll("#holder img").map((image) => image.id)).toEqual([id]);
  }
});
