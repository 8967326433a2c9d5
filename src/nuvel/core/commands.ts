import { type ListenerList, listOf } from "./listener-list";
import { register } from "./registry";

/** Nothing when the change was complete at once. */
// biome-ignore lint/suspicious/noConfusingVoidType: most commands return nothing
type Completion = PromiseLike<unknown> | void;

/** A change that the user can undo. Subclasses know how to do and undo it. */
export abstract class Command {
  static {
    register(this, "nuvel.Command");
  }

  constructor(
    private readonly name = "",
    private finalized = false,
  ) {}

  getName(): string {
    return this.name;
  }

  /** Applies the change; returns a promise when that takes time. */
  abstract doCommand(): Completion;

  abstract undoCommand(): Completion;

  /** Whether doing it changes anything. */
  hasEffect(): boolean {
    return true;
  }

  /** While a gesture runs, its command is applied again and again; only a final one is recorded. */
  isFinalized(): boolean {
    return this.finalized;
  }

  finalize(): void {
    this.finalized = true;
  }
}

/** Several commands that are done and undone as one. */
export class CommandGroup extends Command {
  static {
    register(this, "nuvel.CommandGroup");
  }

  constructor(
    private readonly commands: readonly Command[],
    finalized = false,
  ) {
    super("", finalized);
  }

  override doCommand(): Completion {
    return runInTurn(this.commands, (command) => command.doCommand());
  }

  override undoCommand(): Completion {
    return runInTurn([...this.commands].reverse(), (command) => command.undoCommand());
  }

  override hasEffect(): boolean {
    return this.commands.some((command) => command.hasEffect());
  }

  override finalize(): void {
    for (const command of this.commands) {
      command.finalize();
    }
    super.finalize();
  }
}

/** Stays synchronous as long as the members are. */
function runInTurn(
  commands: readonly Command[],
  run: (command: Command) => Completion,
): Completion {
  for (const [index, command] of commands.entries()) {
    const running = run(command);
    if (running) {
      return running.then(() => runInTurn(commands.slice(index + 1), run));
    }
  }
}

/** The undo and redo stacks of an editor. */
export class CommandManager {
  static {
    register(this, "nuvel.CommandManager");
  }

  private readonly undoStack: Command[] = [];
  private readonly redoStack: Command[] = [];
  private busy = false;
  private idle: Promise<unknown> = Promise.resolve();

  constructor(private readonly maxStackSize = 100) {}

  /** Triggered with the manager after every change of the stacks. */
  onChanged(): ListenerList<CommandManager> {
    return listOf(this, "onChanged");
  }

  /** Applies a command and records it when it is final. While another one runs the call is ignored. */
  doCommand<C extends Command>(command: C, callback?: ((command: C) => void) | null): this {
    if (this.busy || !command.hasEffect()) {
      return this;
    }
    if (!command.isFinalized()) {
      command.doCommand();
      return this;
    }
    return this.run(
      () => command.doCommand(),
      () => {
        callback?.(command);
        this.undoStack.push(command);
        this.redoStack.length = 0;
        this.onChanged().trigger(this);
        this.undoStack.splice(0, this.undoStack.length - this.maxStackSize);
      },
    );
  }

  undo(): this {
    return this.move(this.undoStack, this.redoStack, (command) => command.undoCommand());
  }

  redo(): this {
    return this.move(this.redoStack, this.undoStack, (command) => command.doCommand());
  }

  /** Forgets what could be undone and redone. */
  clear(): this {
    this.undoStack.length = 0;
    this.redoStack.length = 0;
    this.onChanged().trigger(this);
    return this;
  }

  canUndo(): boolean {
    return this.undoStack.length > 0;
  }

  /** The command that `undo` takes back. */
  getLastCommand(): Command | null {
    return this.undoStack.at(-1) ?? null;
  }

  canRedo(): boolean {
    return this.redoStack.length > 0;
  }

  isBusy(): boolean {
    return this.busy;
  }

  /** Resolves when the running command is over, whether it has worked or not. */
  async whenIdle(): Promise<void> {
    await this.idle;
  }

  setBusy(busy: boolean): this {
    this.busy = busy;
    return this;
  }

  private move(from: Command[], to: Command[], act: (command: Command) => Completion): this {
    const command = from.at(-1);
    if (this.busy || !command) {
      return this;
    }
    return this.run(
      () => act(command),
      () => {
        from.pop();
        to.push(command);
        this.onChanged().trigger(this);
      },
    );
  }

  /** The manager is busy until the change is complete; a failed one leaves the stacks as they were. */
  private run(act: () => Completion, complete: () => void): this {
    this.busy = true;
    const finish = () => {
      try {
        complete();
      } finally {
        this.busy = false;
      }
    };
    let running: Completion;
    try {
      running = act();
    } catch (error) {
      this.busy = false;
      throw error;
    }
    if (running) {
      const finished = Promise.resolve(running)
        .catch((error) => {
          this.busy = false;
          throw error;
        })
        .then(finish);
      finished.done();
      this.idle = Promise.allSettled([finished]);
    } else {
      finish();
    }
    return this;
  }
}
