import { beforeEach, describe, expect, it, vi } from "vitest";
import { CancelablePromise } from "./async/cancelable-promise";
import { Command, CommandGroup, CommandManager } from "./commands";

let text = "";

class Append extends Command {
  constructor(
    protected readonly letter: string,
    finalized = true,
    private readonly work?: PromiseLike<unknown>,
  ) {
    super("append", finalized);
  }
  override doCommand() {
    text += this.letter;
    return this.work;
  }
  override undoCommand(): void {
    text = text.slice(0, -1);
  }
  override hasEffect(): boolean {
    return this.letter !== "";
  }
}

const tick = () => new Promise((resolve) => setTimeout(resolve));

describe("a command manager", () => {
  let manager: CommandManager;
  const changed = vi.fn();
  beforeEach(() => {
    text = "";
    changed.mockClear();
    manager = new CommandManager(2);
    manager.onChanged().add(changed);
  });

  it("undoes and redoes, and forgets what was undone after a new command", () => {
    manager.doCommand(new Append("a")).doCommand(new Append("b")).undo().undo().undo();
    expect([text, manager.canUndo(), manager.canRedo()]).toEqual(["", false, true]);
    manager.redo().doCommand(new Append("c")).redo();
    expect([text, manager.canRedo()]).toEqual(["ac", false]);
    expect(changed).toHaveBeenCalledTimes(6);
  });

  it("keeps the newest commands up to its limit", () => {
    for (const letter of "abc") {
      manager.doCommand(new Append(letter));
    }
    manager.undo().undo().undo();
    expect(text).toBe("a");
  });

  it("applies a running gesture without recording it, and nothing that has no effect", () => {
    const gesture = new Append("a", false);
    manager.doCommand(gesture).doCommand(new Append(""));
    expect([text, manager.canUndo()]).toEqual(["a", false]);
    gesture.finalize();
    manager.doCommand(gesture);
    expect([text, manager.canUndo()]).toEqual(["aa", true]);
  });

  it("drops commands while one is completing", async () => {
    let finish!: (value?: unknown) => void;
    const callback = vi.fn();
    const slow = new Append("a", true, new Promise((resolve) => (finish = resolve)));
    manager.doCommand(slow, callback).doCommand(new Append("b")).undo();
    expect([text, manager.isBusy(), callback.mock.calls]).toEqual(["a", true, []]);
    finish();
    await tick();
    expect([manager.isBusy(), manager.canUndo(), callback.mock.calls]).toEqual([
      false,
      true,
      [[slow]],
    ]);
  });

  it("is free again after a failure and has recorded nothing", async () => {
    class Broken extends Append {
      override doCommand(): never {
        throw new Error("broken");
      }
    }
    expect(() => manager.doCommand(new Broken("a"))).toThrow("broken");
    manager.doCommand(
      new Append("a", true, CancelablePromise.reject(CancelablePromise.PROMISE_CANCELED)),
    );
    await tick();
    expect([manager.isBusy(), manager.canUndo()]).toEqual([false, false]);
  });
});

it("does a group in order and undoes it backwards", async () => {
  text = "";
  const steps: string[] = [];
  class Step extends Append {
    override undoCommand(): void {
      steps.push(this.letter);
      super.undoCommand();
    }
  }
  const group = new CommandGroup([new Step("a", false, Promise.resolve()), new Step("b", false)]);
  group.finalize();
  await group.doCommand();
  expect(text).toBe("ab");
  group.undoCommand();
  expect([text, steps]).toEqual(["", ["b", "a"]]);
});
