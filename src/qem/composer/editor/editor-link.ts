import type { Editor } from "./editor";

type Subscription = readonly [list: nuvel.ListenerList<unknown>, listener: () => void];

/** A widget's hold on an editor: it moves the widget's listeners along, and lets go when either is destroyed. */
export class EditorLink {
  private editor: Editor | null = null;
  private subscriptions: readonly Subscription[] = [];

  constructor(
    private readonly widget: nuvel.Object,
    private readonly subscribe: (editor: Editor) => readonly Subscription[],
  ) {
    widget.onDestroyed().add(() => this.set(null));
  }

  get(): Editor | null {
    return this.editor?.isDestroyed() ? null : this.editor;
  }

  /** Returns whether it is another editor. */
  set(editor: Editor | null | undefined): boolean {
    if ((editor ?? null) === this.editor) return false;
    for (const [list, listener] of this.subscriptions) list.remove(listener, this.widget);
    this.editor = editor ?? null;
    this.subscriptions = editor && !editor.isDestroyed() ? this.subscribe(editor) : [];
    for (const [list, listener] of this.subscriptions) list.add(listener, this.widget);
    return true;
  }
}
