export interface ActionRules {
  /** Whether the product offers it at all. Without this rule the screen decides. */
  isVisible?(): boolean;
  isEnabled(): boolean;
  isDown?(): boolean;
  run(): unknown;
}

/** An action whose state follows from rules, which it asks at every `update`. */
export class RuledAction extends nuvel.ui.Action {
  constructor(
    name: string,
    private readonly rules: ActionRules,
  ) {
    super(nuvel.message(`qem.composer.actions.${name}`));
  }

  override update(): void {
    const { rules } = this;
    const isVisible = rules.isVisible?.();
    if (isVisible !== undefined) this.setVisibility(isVisible);
    this.setEnabled(isVisible !== false && rules.isEnabled()).setDown(rules.isDown?.() ?? false);
  }

  /** Returns whether it was enabled. */
  override execute(): boolean {
    this.update();
    if (!this.isEnabled()) return false;
    this.rules.run();
    this.onExecute().trigger(this.getSubject());
    return true;
  }

  /** What the listeners of `onExecute` get. */
  protected getSubject(): unknown {
    return this;
  }
}

/** What undoes and redoes: a command manager, or an editor that has something to finish before. */
export interface History {
  canUndo(): boolean;
  canRedo(): boolean;
  undo(): unknown;
  redo(): unknown;
}

export class UndoAction extends RuledAction {
  constructor(history: History) {
    super("undo", { isEnabled: () => history.canUndo(), run: () => history.undo() });
  }
}

export class RedoAction extends RuledAction {
  constructor(history: History) {
    super("redo", { isEnabled: () => history.canRedo(), run: () => history.redo() });
  }
}
