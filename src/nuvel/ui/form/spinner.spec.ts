import { afterEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setMessages } from "../../core/text/messages";
import { get } from "../component";
import { clearStage, show, TestPointer } from "../testing/pointer";
import { Spinner } from "./spinner";

afterEach(clearStage);

function createSpinner(data = ""): Spinner & { readonly heard: number[] } {
  const spinner = new Spinner(show(`<div ${data}></div>`));
  const heard: number[] = [];
  spinner.onChanged().add((value) => heard.push(value));
  return Object.assign(spinner, { heard });
}
const getText = (spinner: Spinner) => spinner.textField.getValue();
const getButtons = ({ upButton, downButton }: Spinner) => [
  upButton.isEnabled(),
  downButton.isEnabled(),
];

describe("a spinner", () => {
  it("takes the place of a number input", () => {
    const spinner = get(show('<input type="number" min="1" max="9" value="3">')) as Spinner;
    expect([spinner.getMin(), spinner.getMax(), spinner.getStep(), getText(spinner)]).toEqual([
      1,
      9,
      1,
      "3",
    ]);
  });

  it("steps by its buttons and the arrow keys, within its range", async () => {
    const spinner = createSpinner('data-min="10" data-max="35" data-step="10" data-value="10"');
    expect(getButtons(spinner)).toEqual([true, false]);
    spinner.upButton.element.click();
    spinner.focus();
    await userEvent.keyboard("{ArrowUp}{ArrowUp}{ArrowDown}");
    expect([spinner.heard, getText(spinner)]).toEqual([[20, 30, 20], "20"]);
    spinner.disable();
    expect([...getButtons(spinner), spinner.textField.isEnabled()]).toEqual([false, false, false]);
  });

  describe("held by a finger", () => {
    const hold = (spinner: Spinner) => {
      vi.useFakeTimers();
      onTestFinished(() => void vi.useRealTimers());
      const finger = new TestPointer({ pointerType: "touch" }).down(spinner.upButton.element);
      vi.advanceTimersByTime(1000);
      return finger;
    };

    it("goes on, but not by the click that ends this", () => {
      const spinner = createSpinner();
      const { element } = spinner.upButton;
      hold(spinner).up(0, 0);
      element.dispatchEvent(new MouseEvent("click", { detail: 1 }));
      vi.advanceTimersByTime(1000);
      expect(spinner.heard).toEqual([1, 2, 3]);
      element.click();
      expect(spinner.getValue()).toBe(4);
    });

    it("ends with its screen", () => {
      const spinner = createSpinner();
      const { heard } = spinner;
      hold(spinner);
      spinner.destroy();
      vi.advanceTimersByTime(1000);
      expect(heard).toEqual([1, 2, 3]);
    });
  });

  it("takes digits and one decimal point", async () => {
    const spinner = createSpinner('data-decimals="2"');
    spinner.focus();
    await userEvent.keyboard("-1x.2.5");
    expect([getText(spinner), spinner.heard]).toEqual(["1.25", [1, 1.2, 1.25]]);
    await userEvent.keyboard("{Home}{Delete}");
    expect(getText(spinner)).toBe(".25");
  });

  it("takes and shows the decimal point of the language", async () => {
    setMessages({ "nuvel.decPoint": "," });
    const spinner = createSpinner('data-decimals="2" data-value="0.5"');
    expect(getText(spinner)).toBe("0,50");
    spinner.focus();
    await userEvent.keyboard("1,2,5.{Enter}");
    expect([getText(spinner), spinner.heard]).toEqual(["1,25", [1, 1.2, 1.25]]);
    setMessages({});
  });

  it("waits with a number that is not allowed until the user has finished", async () => {
    const spinner = createSpinner('data-min="10" data-max="50" data-value="20"');
    const type = async (text: string, end: string) => {
      await userEvent.clear(spinner.textField.element);
      if (text) {
        await userEvent.keyboard(text);
      }
      const typed = getText(spinner);
      await userEvent.keyboard(end);
      return [typed, getText(spinner)];
    };
    expect(await type("4", "5{Enter}")).toEqual(["4", "45"]);
    expect(await type("999", "{Enter}")).toEqual(["999", "50"]);
    expect(await type("", "{Tab}")).toEqual(["", "50"]);
    expect(spinner.heard).toEqual([45, 50]);
  });

  it("stands for several numbers until the user enters one, be it the former", async () => {
    const spinner = createSpinner('data-value="5"').setEmptyMode(true);
    expect([getText(spinner), spinner.setValue(7).isEmptyMode(), getText(spinner)]).toEqual([
      "",
      true,
      "",
    ]);
    spinner.focus();
    await userEvent.keyboard("7");
    expect([spinner.heard, spinner.isEmptyMode()]).toEqual([[7], false]);
  });
});
