import { Component, signal } from "@angular/core";
import { afterEach, beforeAll, describe, expect, it, vi } from "vitest";
import { renderWidgets } from "../../../shared/testing/widgets";
import { useShop } from "../../../testing/application";
import { ButtonActionDirective } from "./ButtonActionDirective";
import { FileBrowseButton } from "./FileBrowseButton";
import { ItemsPerLineSelector } from "./ItemsPerLineSelector";

useShop();
beforeAll(() => qem.loadLateScript());
afterEach(() => void vi.restoreAllMocks());

const find = (selector: string) => document.querySelector(selector) as HTMLElement;

describe("file buttons", () => {
  @Component({
    imports: [FileBrowseButton],
    template: `
      @if (hasFirst()) {
        <button id="first"><file-browse-button [pictureConsumer]="consumer" /></button>
      }
      @if (hasSecond()) {
        <button id="second"><file-browse-button /></button>
      }
      <button id="third"><file-browse-button /></button>
    `,
  })
  class Buttons {
    readonly hasFirst = signal(true);
    readonly hasSecond = signal(true);
    readonly consumer = { applyPictures: vi.fn() };
  }

  it("hand a selection to the consumer once, for as long as its own button is there", () => {
    const { fixture } = renderWidgets(Buttons);
    const { hasFirst, hasSecond, consumer } = fixture.componentInstance;
    const picture = new nuvel.io.URLPicture("a.jpg", new nuvel.Dimension(3, 2));
    const choose = () => {
      fixture.detectChanges();
      qem.io.fileSystem.trigger("filesSelected", [picture]);
    };
    choose();
    hasSecond.set(false);
    choose();
    hasFirst.set(false);
    choose();
    expect(consumer.applyPictures.mock.calls).toEqual([[[picture]], [[picture]]]);
  });

  it("open the chooser once, by pointer and by key", () => {
    renderWidgets(Buttons);
    const open = vi.spyOn(HTMLInputElement.prototype, "click").mockImplementation(() => {});
    find("#first file-browse-button").click();
    find("#first").click();
    expect(open).toHaveBeenCalledTimes(2);
  });
});

it("a row selector falls back to its first value, and tells of changes only", () => {
  @Component({
    imports: [ItemsPerLineSelector],
    template: `<items-per-line-selector [values]="[2, 3, 4]" [itemsPerLine]="5" (onItemsPerLineChanged)="heard.push($event)" />`,
  })
  class Rows {
    readonly heard: number[] = [];
  }
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const { heard } = renderWidgets(Rows).screen;
  find(".ItemsPerLineSelector-items2--active").click();
  find(".ItemsPerLineSelector-items4").click();
  expect(heard).toEqual([2, 4]);
  expect(warn.mock.calls).toEqual([
    ["Items per line 5 is not an allowed value."],
    ["Using 2 as fallback"],
  ]);
});

it("an element follows its action, and keeps its visibility while that has no opinion", () => {
  const action = new nuvel.ui.Action().setEnabled(false);
  @Component({
    imports: [ButtonActionDirective],
    template: `<button id="run" buttonAction="run" [actionProvider]="provider" (onTrigger)="runs = runs + 1"></button>`,
  })
  class Bound {
    readonly provider = { getAction: () => action };
    runs = 0;
  }
  const { fixture } = renderWidgets(Bound);
  const getState = () => {
    fixture.detectChanges();
    find("#run").click();
    return [fixture.componentInstance.runs, find("#run").hidden];
  };
  expect(getState()).toEqual([0, false]);
  action.setEnabled(true).setVisibility(false).setVisibility(null);
  expect(getState()).toEqual([1, true]);
});
