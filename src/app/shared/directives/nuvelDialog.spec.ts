import { expect, it, vi } from "vitest";
import "./nuvelDialog";
import { startOlderFramework } from "../testing/olderFramework";

const template = `
  <section nuvel-dialog title-key="test.title" noclose="{{ forced }}"><div><p>Content</p></div></section>`;

it("makes a dialog that the user can close unless it says otherwise", async () => {
  nuvel.messages["test.title"] = "Update";
  const { compile } = startOlderFramework();
  const onShow = vi.fn();
  const { scope, element } = compile(template.trim(), { forced: "true", onShow });
  const dialog = nuvel.ui.get(element[0], nuvel.ui.Dialog)!;
  const closeButton = element.find(".inner > .close-button");
  const layer = () => document.querySelector<HTMLElement>(".nuvel-ui-auto-close-layer");
  expect(scope.dialog).toBe(dialog);

  dialog.open();
  expect(onShow).toHaveBeenCalledOnce();
  expect(element.find("h1").text()).toBe("Update");
  expect([closeButton.css("display"), layer()]).toEqual(["none", null]);

  scope.forced = "false";
  scope.$digest();
  expect(closeButton.css("display")).toBe("block");
  expect(layer()).not.toBeNull();

  const close = vi.spyOn(dialog, "close");
  closeButton[0].dispatchEvent(new Event("touchend", { cancelable: true }));
  closeButton[0].click();
  await expect.poll(() => dialog.isOpen()).toBe(false);
  expect(close).toHaveBeenCalledOnce();

  dialog.open();
  scope.$destroy();
  expect([dialog.isDestroyed(), element[0].isConnected]).toEqual([true, false]);
});
