import { expect, it, onTestFinished } from "vitest";
import { focusHeading } from "./focusHeading";

it("hands the focus to the new screen's heading while the old screen is still leaving", async () => {
  const root = document.body.appendChild(document.createElement("main"));
  onTestFinished(() => root.remove());
  root.innerHTML = "<section><h1>Summary</h1></section>";
  onTestFinished(focusHeading(root));
  root.insertAdjacentHTML("beforeend", "<section><h1>Thank you</h1></section>");
  root.firstElementChild!.remove();
  await expect.poll(() => document.activeElement!.textContent).toBe("Thank you");
});
