import { expect, it } from "vitest";
import { startOlderFramework } from "../testing/olderFramework";
import "./ScrollIndicator";

it.each([
  ["'Vertical'", "top", "vertical"],
  ["", "left", "horizontal"],
] as const)("marks where there is more to see: %s", async (orientation, side, expected) => {
  const { scope, element } = startOlderFramework().compile(`
    <div>
      <div scroll-indicator="${orientation}" style="width: 100px; height: 100px; overflow: auto">
        <div style="width: 100%; height: 100%"></div>
      </div>
    </div>`);
  const [scroller] = element.children();
  const marks = () => element[0].className.replace(/\bng-\S+/g, "").trim();
  nuvel.ui.sizeMonitor.check();
  expect(marks()).not.toContain("ScrollIndicator");

  scroller.firstElementChild!.setAttribute("style", "width: 300px; height: 300px");
  nuvel.ui.sizeMonitor.check();
  const overflow = `ScrollIndicator ScrollIndicator--${expected}`;
  expect(marks()).toBe(overflow);
  scroller.scrollTo({ [side]: 50 });
  await expect.poll(marks).toBe(`${overflow} scrolled`);
  scroller.scrollTo({ [side]: 300 });
  await expect.poll(marks).toBe(`${overflow} scrolled end`);
  scope.$destroy();
  element.remove();
});
