import { register } from "../../core/registry";
import { Component } from "../component";
import { UiEvent } from "../events/ui-event";
import { Collapsible } from "./collapsible";
import { createTitle, ensureChild } from "./title";

/** An entry of a tree with those below it. */
export class TreeNode extends Collapsible {
  static {
    register(this, "nuvel.ui.TreeNode");
  }

  protected readonly eventPrefix = "node";
  private readonly title: Component;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    const [expander, title] = this.element.children as unknown as HTMLElement[];
    Component.fromElement(expander)
      .onTap()
      .add(() => this.toggle());
    this.title = createTitle(title, () => this.select());
    this.title.onDoubleTap().add(() => this.toggle());
    this.title.on("keydown", (event) => this.handleKey(event as unknown as KeyboardEvent));
    this.onChildrenModified().add(this.updateState, this);
    this.initState();
    this.updateState();
  }

  protected override createElement(): HTMLElement {
    return document.createElement("li");
  }

  /** Markup gives the title as it is, and the nodes below in a list. */
  protected override initElement(element: HTMLElement): HTMLElement {
    const list = ensureChild(element, "ul");
    const expander = document.createElement("span");
    expander.className = "expander";
    const title = document.createElement("span");
    title.className = "title";
    title.append(...[...element.childNodes].filter((node) => node !== list));
    element.prepend(expander, title);
    return element;
  }

  protected override initContainer(element: HTMLElement): HTMLElement {
    return ensureChild(element, "ul");
  }

  protected override getSlider(): HTMLElement {
    return this.container;
  }

  getTitle(): Component {
    return this.title;
  }

  setTitle(text: string): this {
    this.title.setText(text);
    return this;
  }

  getNodes(): TreeNode[] {
    return Component.fromElements(this.container.children, TreeNode);
  }

  /** Null at the top of the tree. */
  getParentNode(): TreeNode | null {
    const element = this.element.parentElement?.closest(".nuvel-ui-treenode");
    return element ? Component.fromElement(element, TreeNode) : null;
  }

  private updateState(): void {
    this.toggleClass("empty", this.getNodes().length === 0);
  }

  /** The owner may load the nodes of an empty one then. */
  override expand(): this {
    if (this.isEmpty() && !this.isExpanded()) {
      this.trigger("expandedEmptyNode", this);
      return this;
    }
    return super.expand();
  }

  isSelected(): boolean {
    return this.hasClass("selected");
  }

  select(): this {
    if (!this.isSelected()) {
      this.addClass("selected").trigger("nodeSelected", this);
    }
    return this;
  }

  deselect(): this {
    if (this.isSelected()) {
      this.removeClass("selected").trigger("nodeDeselected", this);
    }
    return this;
  }

  private handleKey({ key }: KeyboardEvent): void {
    if (key === "ArrowRight") {
      this.expand();
    } else if (key === "ArrowLeft") {
      this.collapse();
    }
  }
}

/** Nodes below nodes, of which one at most is selected. */
export class Tree extends Component {
  static {
    register(this, "nuvel.ui.Tree");
  }

  private selectedNode: TreeNode | null = null;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.setPreventDefault(true);
    // Fingers must still be able to scroll what the tree lies in.
    this.element.style.touchAction = "pan-x pan-y";
    this.on("selectstart", UiEvent.PREVENT_AND_STOP);
    this.on("nodeSelected", (event, node) => {
      event.stopPropagation();
      this.handleSelection(node as TreeNode);
    });
    for (const type of [
      "nodeDeselected",
      "nodeExpanded",
      "nodeCollapsed",
      "nodeExpanding",
      "nodeCollapsing",
    ]) {
      this.on(type, (event) => event.stopPropagation());
    }
    this.selectedNode = this.getNodes().find((node) => node.isSelected()) ?? null;
  }

  protected override createElement(): HTMLElement {
    return document.createElement("ul");
  }

  getNodes(): TreeNode[] {
    return Component.fromElements(this.container.children, TreeNode);
  }

  getSelectedNode(): TreeNode | null {
    return this.selectedNode?.isDestroyed() ? null : this.selectedNode;
  }

  private handleSelection(node: TreeNode): void {
    const old = this.getSelectedNode();
    this.selectedNode = node;
    if (old !== node) {
      old?.deselect();
    }
    for (let parent = node.getParentNode(); parent; parent = parent.getParentNode()) {
      parent.expand();
    }
    node.getTitle().scrollIntoView();
  }
}
