import { expect, it, vi } from "vitest";
import { createApp } from "../../testing/application";
import { SnapStruggleHint } from "./SnapStruggleHint";

it("the hint about snapping waits a minute, then twice as long each time", () => {
  const showSimpleMessageToast = vi.fn();
  const hint = new SnapStruggleHint({ showSimpleMessageToast }, createApp());
  const shownAt = [0, 30, 70, 189, 190].filter((second) => {
    showSimpleMessageToast.mockClear();
    hint.handleSnapStruggle(second * 1000);
    return showSimpleMessageToast.mock.calls.length > 0;
  });
  expect(shownAt).toEqual([0, 70, 190]);
});
