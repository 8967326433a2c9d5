import { IllegalArgumentError } from "@/zirca/errors";
import type { Scene } from "./Scene";
import type { SceneNode } from "./SceneNode";

type NodeType<T extends SceneNode> = abstract new (...args: never[]) => T;

/**
 * The place of a scene node: its parent, its children from the first drawn to the last, and the
 * scene, which is the same for all nodes of a tree.
 */
export abstract class TreeNode {
  private id: string | null = null;
  protected scene: Scene | null = null;
  protected parent: SceneNode | null = null;
  protected previousSibling: SceneNode | null = null;
  protected nextSibling: SceneNode | null = null;
  protected firstChild: SceneNode | null = null;
  protected lastChild: SceneNode | null = null;

  /** Runs when the node enters a scene. Connect to models here, so that nodes outside hold none. */
  abstract activate(): void;
  /** Runs when the node leaves its scene. */
  abstract deactivate(): void;
  protected abstract handleChildAdded(child: SceneNode): void;
  protected abstract handleChildRemoved(child: SceneNode): void;
  abstract invalidate(): void;

  toString(): string {
    return this.id ?? "Scene Node";
  }

  getId(): string | null {
    return this.id;
  }

  /** A name for diagnostics. */
  setId(id: string | null): void {
    this.id = id;
  }

  getScene(): Scene | null {
    return this.scene;
  }

  isInScene(): boolean {
    return this.scene !== null;
  }

  /** Whether the node is the root of a scene. */
  isRoot(): boolean {
    return this.scene !== null && this.parent === null;
  }

  getParent(): SceneNode | null {
    return this.parent;
  }

  getFirstChild(): SceneNode | null {
    return this.firstChild;
  }

  getLastChild(): SceneNode | null {
    return this.lastChild;
  }

  getNextSibling(): SceneNode | null {
    return this.nextSibling;
  }

  getPreviousSibling(): SceneNode | null {
    return this.previousSibling;
  }

  hasChildNodes(): boolean {
    return this.firstChild !== null;
  }

  /** Moves the node and all below it. Belongs to the tree: other callers append and remove nodes. */
  setScene(scene: Scene | null): void {
    if (scene === this.scene) return;
    if (this.scene !== null) this.deactivate();
    this.scene = scene;
    if (scene !== null) this.activate();
    this.forEachChild((child) => child.setScene(scene));
  }

  /** Puts the node on top of the other children. It leaves its former parent. */
  appendChild(this: SceneNode, node: SceneNode): void {
    if (node === this) throw new IllegalArgumentError("node can not be appended to itself");
    this.checkNoAncestor(node);
    node.remove();
    this.link(node, null);
    node.invalidate();
    this.invalidate();
  }

  removeChild(this: SceneNode, node: SceneNode): void {
    if (node.parent !== this) throw new IllegalArgumentError("node must be a child node");
    this.unlink(node);
    node.invalidate();
    this.invalidate();
  }

  /** Puts the node directly below one of the children. It leaves its former parent. */
  insertBefore(this: SceneNode, newNode: SceneNode, refNode: SceneNode): void {
    if (newNode === this) throw new IllegalArgumentError("node can not be inserted into itself");
    if (refNode.parent !== this) throw new IllegalArgumentError("refNode must be a child node");
    if (newNode === refNode) return;
    this.checkNoAncestor(newNode);
    newNode.remove();
    this.link(newNode, refNode);
    this.invalidate();
  }

  replaceChild(this: SceneNode, oldNode: SceneNode, newNode: SceneNode): void {
    if (newNode === this) throw new IllegalArgumentError("newNode must not be the parent node");
    if (oldNode.parent !== this) throw new IllegalArgumentError("oldNode must be a child node");
    if (oldNode === newNode) return;
    this.checkNoAncestor(newNode);
    const { nextSibling } = oldNode;
    this.removeChild(oldNode);
    if (nextSibling === null) this.appendChild(newNode);
    else this.insertBefore(newNode, nextSibling);
  }

  remove(this: SceneNode): void {
    this.parent?.removeChild(this);
  }

  /** Puts the given node in the place of this one. */
  replace(this: SceneNode, node: SceneNode): void {
    this.parent?.replaceChild(this, node);
  }

  /** Removes all children. */
  clear(this: SceneNode): void {
    while (this.lastChild !== null) this.removeChild(this.lastChild);
  }

  /** The callback may remove the child that it gets. */
  forEachChild<Context = this>(
    callback: (this: Context, child: SceneNode, index: number) => void,
    context: Context = this as unknown as Context,
  ): void {
    let index = 0;
    let child = this.firstChild;
    while (child !== null) {
      const next: SceneNode | null = child.nextSibling;
      callback.call(context, child, index);
      index++;
      child = next;
    }
  }

  getChildren(): SceneNode[] {
    return this.mapChildren((child) => child);
  }

  mapChildren<T, Context = this>(
    callback: (this: Context, child: SceneNode, index: number) => T,
    context: Context = this as unknown as Context,
  ): T[] {
    const result: T[] = [];
    this.forEachChild((child, index) => result.push(callback.call(context, child, index)));
    return result;
  }

  filterChildren<Context = this>(
    callback: (this: Context, child: SceneNode, index: number) => boolean,
    context: Context = this as unknown as Context,
  ): SceneNode[] {
    return this.getChildren().filter((child, index) => callback.call(context, child, index));
  }

  getChildrenByType<T extends SceneNode>(type: NodeType<T>): T[] {
    return this.getChildren().filter((child): child is T => child instanceof type);
  }

  getFirstChildByType<T extends SceneNode>(type: NodeType<T>): T | null {
    for (let child = this.firstChild; child !== null; child = child.nextSibling) {
      if (child instanceof type) return child;
    }
    return null;
  }

  getLastChildByType<T extends SceneNode>(type: NodeType<T>): T | null {
    for (let child = this.lastChild; child !== null; child = child.previousSibling) {
      if (child instanceof type) return child;
    }
    return null;
  }

  /** All nodes below this one, in drawing order, added to the given list. */
  getNodesByType<T extends SceneNode>(type: NodeType<T>, result: T[] = []): T[] {
    this.forEachChild((child) => {
      if (child instanceof type) result.push(child);
      child.getNodesByType(type, result);
    });
    return result;
  }

  private link(this: SceneNode, node: SceneNode, next: SceneNode | null): void {
    const previous = next === null ? this.lastChild : next.previousSibling;
    node.previousSibling = previous;
    node.nextSibling = next;
    if (previous === null) this.firstChild = node;
    else previous.nextSibling = node;
    if (next === null) this.lastChild = node;
    else next.previousSibling = node;
    node.parent = this;
    this.handleChildAdded(node);
    node.setScene(this.scene);
  }

  private unlink(node: SceneNode): void {
    const { previousSibling, nextSibling } = node;
    if (previousSibling === null) this.firstChild = nextSibling;
    else previousSibling.nextSibling = nextSibling;
    if (nextSibling === null) this.lastChild = previousSibling;
    else nextSibling.previousSibling = previousSibling;
    node.parent = null;
    node.previousSibling = null;
    node.nextSibling = null;
    this.handleChildRemoved(node);
    node.setScene(null);
  }

  /** A tree that hangs below itself would be lost. */
  private checkNoAncestor(node: SceneNode): void {
    if (node.firstChild === null) return;
    for (let ancestor = this.parent; ancestor !== null; ancestor = ancestor.parent) {
      if (ancestor === node) {
        throw new IllegalArgumentError("node can not be put below itself");
      }
    }
  }
}
