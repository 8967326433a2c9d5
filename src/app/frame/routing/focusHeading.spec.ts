import { expect, it, onTestFinished } from "vitest";
import { userEvent } from "vitest/browser";
import { focusHeading } from "./focusHeading";

it("hands the focus to the new screen's heading while the old screen is still leaving", async () => {
  const root = document.body.appendChild(document.createElement("main"));
  onTestFinished(() => root.remove());
  root.innerHTML = "<section><h1>Summary</h1></section>";
  onTestFinished(focusHeading());
  root.insertAdjacentHTML("beforeend", "<section><h1>Thank you</h1></section>");
  root.firstElementChild!.remove();
  await expect.poll(() => document.activeElement!.textContent).toBe("Thank you");
});

it("leaves the next field its focus while the screen is still new", async () => {
  const root = document.body.appendChild(document.createElement("main"));
  onTestFinished(() => root.remove());
  root.innerHTML = "<h1>Login</h1><input><input>";
  const [name, password] = root.querySelectorAll("input");
  // As forms mark what has been left.
  name.addEventListener("blur", () => name.classList.add("touched"));
  name.focus();
  onTestFinished(focusHeading());
  await userEvent.tab();
  expect(document.activeElement).toBe(password);
});

it("stays in a dialog that loses what had the focus", async () => {
  const dialog = new nuvel.ui.Dialog().setTitle("Photos").setModal(true);
  const button = dialog.addButton("Reload");
  const heading = document.body.appendChild(document.createElement("h1"));
  heading.textContent = "Prints";
  onTestFinished(() => {
    dialog.destroy();
    heading.remove();
  });
  onTestFinished(focusHeading());
  dialog.open();
  button.focus();
  button.element.remove();
  await expect.poll(() => document.activeElement!.textContent).toBe("Photos");
});
