import { type ListenerList, listOf } from "../../core/listener-list";
import { NuvelObject } from "../../core/object";
import { register } from "../../core/registry";
import { type Component, get, IllegalDataArgumentError } from "../component";

/** A command that buttons and menu items share. They follow its state and run it when pressed. */
export class Action extends NuvelObject {
  static {
    register(this, "nuvel.ui.Action");
  }

  private enabled = true;
  private down = false;
  private visibility: boolean | null = null;

  constructor(private name = "") {
    super();
  }

  /** What it acts on, for those who want to go on from there: `action.onExecute().trigger(picture)`. */
  onExecute(): ListenerList<unknown> {
    return listOf(this, "onExecute");
  }

  execute(): void {
    this.onExecute().trigger(this);
  }

  /** Reads its state anew from what it acts on. */
  update(): void {}

  getName(): string {
    return this.name;
  }

  setName(name: string): this {
    const isChanged = name !== this.name;
    this.name = name;
    return isChanged ? this.change() : this;
  }

  isEnabled(): boolean {
    return this.enabled;
  }

  setEnabled(enabled: boolean): this {
    const isChanged = enabled !== this.enabled;
    this.enabled = enabled;
    return isChanged ? this.change() : this;
  }

  /** Null leaves it to the widgets whether they are shown. */
  getVisibility(): boolean | null {
    return this.visibility;
  }

  setVisibility(visibility: boolean | null): this {
    const isChanged = visibility !== this.visibility;
    this.visibility = visibility;
    return isChanged ? this.change() : this;
  }

  /** Whether what the action switches is on: toggle buttons and check items show it. */
  isDown(): boolean {
    return this.down;
  }

  setDown(down: boolean): this {
    const isChanged = down !== this.down;
    this.down = down;
    return isChanged ? this.change() : this;
  }
}

/** Whoever hands out actions by their names: an editor, a list of pictures. */
export interface ActionProvider {
  getAction(name: string): Action | null | undefined;
}

/** The action that the markup names: `data-action-provider` is a component's id, `data-action` the name. */
export function findAction(component: Component): Action | null {
  const name = component.getData("action");
  if (name === undefined) {
    return null;
  }
  const providerId = component.getData("actionProvider");
  const provider = get(providerId) as (Component & Partial<ActionProvider>) | null;
  if (typeof provider?.getAction !== "function") {
    throw new IllegalDataArgumentError(`No action provider: ${providerId}`);
  }
  return provider.getAction(name) ?? null;
}

/** A widget that can show an action. */
interface ActionWidget {
  setEnabled(enabled: boolean): unknown;
  setShown(shown: boolean): unknown;
}

/** Keeps a widget as its action says. */
export class ActionBinding {
  private action: Action | null = null;

  /** `follow` shows what the widget has beside its state, such as a text. */
  constructor(
    private readonly widget: ActionWidget,
    private readonly follow: (action: Action) => void = () => {},
  ) {}

  getAction(): Action | null {
    return this.action;
  }

  setAction(action: Action | null): void {
    if (action === this.action) {
      return;
    }
    if (this.action && !this.action.isDestroyed()) {
      this.action.onChanged().remove(this.update, this);
    }
    this.action = action;
    action?.onChanged().add(this.update, this);
    this.update();
  }

  private update(): void {
    const { action, widget } = this;
    if (!action) {
      return;
    }
    widget.setEnabled(action.isEnabled());
    const visibility = action.getVisibility();
    if (visibility !== null) {
      widget.setShown(visibility);
    }
    this.follow(action);
  }
}
