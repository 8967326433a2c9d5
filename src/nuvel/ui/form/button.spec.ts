/*
 * Presses Button and ToggleButton in a real browser, partly with simulated user input and partly
 * with element.click(). The tests follow a press from the click handler through the action to the
 * button's listeners and its parent, and follow state the other way, from an action to the widget
 * bound to it. They also cover focus while disabled and a button that is destroyed in the middle
 * of its own press.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { register } from "../../core/registry";
import { Component, get, IllegalDataArgumentError } from "../component";
import { clearStage, show } from "../testing/pointer";
import { Action } from "./action";
import { Button } from "./button";
import { ToggleButton } from "./toggle-button";

afterEach(clearStage);

describe("a button", () => {
  it.each(["<button>Go</button>", "<div>Go</div>"])(
    "on %s is pressed by mouse and keys",
    async (markup) => {
      const button = get(show(markup), Button)!;
      const heard: string[] = [];
      button.onTrigger().add((event) => heard.push(`list ${event.getTarget() === button}`));
      get(button.element.parentElement)!.on("trigger", () => heard.push("parent"));
      await userEvent.click(button.element);
      // Tab takes the focus off the button, so the keys below reach it only because focus() puts
      // it back.
      await userEvent.tab();
      button.focus();
      await userEvent.keyboard("{Enter} ");
      // Three presses are heard: the click, Enter and the space that ends the key string. Each
      // adds two entries, the button's own list before the parent, because handleClick triggers
      // them in that order.
      expect(heard).toEqual(Array(3).fill(["list true", "parent"]).flat());
      button.disable();
      button.element.click();
      // The disabled button swallows the click before press and both triggers, so the count stays
      // at 6.
      expect(heard).toHaveLength(6);
    },
  );

  it("follows its action until it gets another", () => {
    const button = new Button();
    const action = new Action("Undo").setEnabled(false);
    const execute = vi.spyOn(action, "execute");
    button.setAction(action);
    const getState = () => [button.isEnabled(), button.element.style.display !== "none"];
    // The action's visibility is still null, so the binding passes on the disabled state alone and
    // leaves the button shown.
    expect(getState()).toEqual([false, true]);
    action.setEnabled(true).setVisibility(false);
    expect(getState()).toEqual([true, false]);
    action.setVisibility(null);
    // Null does not bring the button back: the binding just stops setting visibility, and the last
    // setting, hidden, remains.
    expect(getState()).toEqual([true, false]);
    action.setVisibility(true);
    expect(getState()).toEqual([true, true]);
    button.element.click();
    button.setAction(null);
    action.setEnabled(false);
    button.element.click();
    // After setAction(null) the binding no longer listens, so disabling the action leaves the
    // button enabled, and the second click runs nothing: execute was called once.
    expect([button.isEnabled(), execute.mock.calls.length]).toEqual([true, 1]);
  });

  it("finds its action by the names in its markup", () => {
    const action = new Action();
    class Provider extends Component {
      static {
        register(this, "test.ui.Provider");
      }
      getAction = (name: string) => (name === "undo" ? action : null);
    }
    const stage = show(
      '<div><p id="editor" data-nuvel-ui="test.ui.Provider"></p><button data-action-provider="editor"' +
        ' data-action="undo"></button><button data-action-provider="nobody" data-action="undo"></button></div>',
    );
    const [undo, lost] = stage.querySelectorAll("button");
    expect(get(undo, Button)!.getAction()).toBe(action);
    // No element has the id nobody, so findAction throws while the button is being constructed.
    expect(() => get(lost)).toThrow(IllegalDataArgumentError);
    expect(new Provider()).toBeInstanceOf(Component);
  });

  it("keeps the focus while it is disabled, and can't be focused again", () => {
    const element = show("<button>Add</button>");
    const button = get(element, Button)!;
    button.focus().disable();
    expect([document.activeElement, element.ariaDisabled]).toEqual([element, "true"]);
    element.blur();
    button.focus();
    // A focus() call on a disabled button has no effect, so after the blur the body stays the
    // active element.
    expect(document.activeElement).toBe(document.body);
    button.enable().focus();
    expect([document.activeElement, element.ariaDisabled]).toEqual([element, null]);
  });

  it("may be destroyed by its own press", () => {
    const button = new Button();
    const action = new Action();
    // The action runs inside press, so handleClick comes back to a destroyed button and must skip
    // both triggers.
    action.onExecute().add(() => button.destroy());
    button.setAction(action);
    const { element } = button;
    element.click();
    expect(button.isDestroyed()).toBe(true);
    // destroy() has unbound the action, so its later changes reach no dead widget.
    expect(() => action.setEnabled(false)).not.toThrow();
  });
});

describe("a toggle button", () => {
  it("switches itself, or shows what its action switches", () => {
    const button = new ToggleButton();
    button.element.click();
    expect(button.isDown()).toBe(true);
    const bold = new Action();
    bold.onExecute().add(() => bold.setDown(!bold.isDown()));
    button.setAction(bold);
    // Binding overwrites the state the button had by itself: it was down, the action is not.
    expect(button.isDown()).toBe(false);
    button.element.click();
    expect([button.isDown(), button.element.getAttribute("aria-pressed")]).toEqual([true, "true"]);
  });
});
