import { afterEach, expect, it, vi } from "vitest";
import "./TextKey";
import { startOlderFramework } from "../testing/olderFramework";

afterEach(() => vi.restoreAllMocks());

it("keeps the text at the message of the key and its arguments", () => {
  nuvel.messages["test.pages"] = "{0} pages of {1}";
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const { compile } = startOlderFramework();
  const { scope, element } = compile(
    `<p text-key="key" text-arg0="pages" text-arg1="name" text-arg3="ignored">old</p>`,
    { key: "test.pages", pages: 24, name: "Alice" },
  );
  expect(element.text()).toBe("24 pages of Alice");

  scope.pages = 36;
  scope.name = null;
  scope.$digest();
  expect(element.text()).toBe("36 pages of ");
  expect(warn.mock.calls).toEqual([
    [
      'Text key argument (Index: 1) for text key "test.pages" is neither a string, nor a number:',
      null,
    ],
  ]);

  scope.key = undefined;
  scope.$digest();
  expect(element.text()).toBe("");
  expect(warn).toHaveBeenLastCalledWith('missing text key: "undefined". Element:', element[0]);
});

it("takes its arguments as a list too", () => {
  nuvel.messages["test.pages"] = "{0} pages";
  const { compile } = startOlderFramework();
  const { scope, element } = compile(`<p text-key="'test.pages'" text-args="list"></p>`, {
    list: [1],
  });
  scope.list = [2];
  scope.$digest();
  expect(element.text()).toBe("2 pages");
});
