import "@/qem/testing/late";
import { expect, it, onTestFinished, vi } from "vitest";
import { show, TestPointer } from "@/nuvel/ui/testing/pointer";
import { composeViews, createPage } from "../../testing/designs";
import { EditorDriver } from "../testing/editor-driver";

it.each([
  ["takes a page along where all are in sight", 400, 0, 1],
  ["scrolls where they aren't", 100, 0, 7],
  ["takes a page along that it has held", 100, 1000, 1],
])("a finger that moves up %s", (_, height, milliseconds, place) => {
  const pages = Array.from({ length: 30 }, () => [createPage(100, 100)]);
  const { editor } = new EditorDriver(composeViews(...pages));
  const list = show(`<ul style="width: 400px; height: ${height}px"></ul>`);
  const sorter = new qem.composer.ViewSorter(list);
  sorter.setImageSize(64);
  sorter.setCompositionProvider(editor);
  const { element } = sorter.getItem(7)!;
  const { x, y } = element.getBoundingClientRect();

  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const finger = new TestPointer({ pointerType: "touch" }).down(element, x, y);
  vi.advanceTimersByTime(milliseconds);
  finger.move(x, y - 64);
  const touch = new TouchEvent("touchmove", { bubbles: true, cancelable: true });
  element.dispatchEvent(touch);
  finger.up(x, y - 64);
  expect([[...list.children].indexOf(element), touch.defaultPrevented]).toEqual([
    place,
    place === 1,
  ]);
  sorter.destroy();
});
