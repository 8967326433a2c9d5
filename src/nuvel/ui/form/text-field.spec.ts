/*
 * Types into a real browser field and checks what TextField lets through, what it restores and
 * which type it ends up with. The filter runs on the events of the element, so the cases drive
 * those and not its methods.
 */
import { afterEach, describe, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { get } from "../component";
import { clearStage, show } from "../testing/pointer";
import { TextField } from "./text-field";

afterEach(clearStage);

const showField = () => get(show("<input>"), TextField)!;

describe("a text field", () => {
  it("tells of what is typed, and refuses characters that it does not allow", async () => {
    const field = showField().setAllowedCharacters(/[a-f]/gi);
    const values: string[] = [];
    field.onChanged().add((value) => values.push(value));
    await userEvent.type(field.element, "xaBx1c");
    expect(values).toEqual(["a", "aB", "aBc"]);
    // A pattern given as a string gets no flags, and the new pattern replaces the former one.
    field.setAllowedCharacters("[0-9]").setValue("");
    await userEvent.type(field.element, "a1");
    expect(field.getValue()).toBe("1");
  });

  it("takes back what a phone's keyboard has composed against its rules", () => {
    const { element } = showField().setAllowedCharacters(/\d/);
    const compose = (text: string) => {
      // Without `cancelable` the event cannot be refused, so the filter must keep the old value
      // and restore it on `input`.
      const init = { bubbles: true, inputType: "insertCompositionText", data: text };
      element.dispatchEvent(new InputEvent("beforeinput", init));
      element.value = text;
      element.dispatchEvent(new InputEvent("input", init));
    };
    element.dispatchEvent(new CompositionEvent("compositionstart"));
    compose("1");
    compose("1a");
    expect(element.value).toBe("1");
  });

  it("becomes a number field only where the browser's spin buttons can be hidden", async () => {
    const field = showField().setType("number", true);
    await expect.poll(() => field.getType()).toBe("text");
    // The style sheet is loaded only now, since the first half needs spin buttons that cannot be
    // hidden.
    await import("../../nuvel.css");
    field.setType("number", true);
    await expect.poll(() => field.hasClass("hideNativeSpinner")).toBe(true);
    expect(field.getType()).toBe("number");
    field.setType("text");
    expect(field.hasClass("hideNativeSpinner")).toBe(false);
  });
});
