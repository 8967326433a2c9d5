import { expect, onTestFinished } from "vitest";
import { SceneElement } from "@/duvane/scene/SceneElement";
import { Transition } from "@/duvane/scene/transitions";
import { Direction } from "@/zirca/math/Direction";
import { Point } from "@/zirca/math/Point";
import { TransactionManager } from "@/zirca/undo/TransactionManager";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import type { Page } from "../composition/Page";
import type { PageElement } from "../composition/PageElement";
import type { PictureElement } from "../composition/PictureElement";
import type { ProductDefinition } from "../definition/productDefinition";
import { Editor } from "../editor/Editor";
import { HandleNode } from "../editor/handles/HandleNode";
import { ResizeHandleNode } from "../editor/handles/ResizeHandleNode";
import { View2D } from "../model/View2D";
import type { Project } from "../project/Project";
import { ViewNode } from "../rendering/view/ViewNode";
import { addPicture, type Box, getStored } from "./designs";
import { createQuarters } from "./drawings";
import { bookDefinition, createProject } from "./projects";

/** In millimetres from the corner of the driver's page, or a point in the window. */
export type Place = readonly [x: number, y: number] | Point;

export interface Press extends EventModifierInit {
  /** The number of a finger, from 1; without one the mouse. */
  readonly finger?: number;
  readonly button?: number;
}

/** A book whose spreads are 400 by 150 mm, without bleed and automatic layouts. */
export function createPlainBook(more: Partial<ProductDefinition> = {}): Project {
  const project = createProject({ ...bookDefinition(), bleedSize: 0, pages: 6, ...more });
  for (const page of project.getComposition().getPages()) page.setAutoLayouting(false).clear();
  return project;
}

/** Works a real editor with pointers and keys. Input is dispatched at once, and a frame follows each. */
export class EditorDriver {
  private readonly positions = new Map<number, Point>();
  private time = 0;

  constructor(readonly editor: Editor) {}

  /** On the first inner spread, at 2 CSS pixels a millimetre. The editor goes with the test. */
  static open(project = createPlainBook()): EditorDriver {
    const host = document.createElement("div");
    host.style.cssText = "position: fixed; top: 0; left: 0; width: 1000px; height: 600px";
    document.body.append(host);
    const editor = new Editor(host);
    onTestFinished(() => {
      editor.dispose();
      host.remove();
    });
    editor.setTransactionManager(new TransactionManager());
    editor.setViewPadding(100);
    editor.setProject(project);
    return new EditorDriver(editor).showSpread();
  }

  get history(): TransactionManager {
    return this.editor.getTransactionManager()!;
  }

  /** The first page of the view, from which places are measured. */
  get page(): Page {
    return this.editor.getViewPages()[0];
  }

  get facingPage(): Page {
    return this.editor.getViewPages()[1];
  }

  get canvas(): HTMLCanvasElement {
    return this.editor.valueOf().querySelector("canvas")!;
  }

  showSpread(): this {
    const { editor } = this;
    const index = editor
      .getViews()
      .findIndex((view) => view instanceof View2D && view.getPages().length > 1);
    editor.updateLayout();
    editor.setViewIndex(Math.max(0, index));
    this.history.setMergeThreshold(0);
    return this.skipFades().start();
  }

  skipFades(): this {
    for (const node of this.editor.getScene().getRootNode().getNodesByType(ViewNode)) {
      for (const animation of node.getAnimations()) {
        if (animation instanceof Transition) animation.setDelay(0).setDuration(0);
      }
    }
    return this.draw();
  }

  /** Makes the design as it is the beginning of the history. */
  start(): this {
    this.history.reset();
    return this.draw();
  }

  draw(): this {
    SceneElement.from(this.canvas).validate();
    return this;
  }

  addPhoto(box: Box, page = this.page): PictureElement {
    const element = addPicture(page, box, createQuarters());
    this.start();
    return element;
  }

  select(...elements: PageElement[]): this {
    this.editor.setSelectedElements(elements);
    return this.draw();
  }

  /** The handles that show, by their operation; a resize handle by its direction. */
  getHandles(): Map<string, HandleNode> {
    const handles = this.editor.getScene().getRootNode().getNodesByType(HandleNode);
    const getName = (handle: HandleNode) =>
      handle instanceof ResizeHandleNode
        ? Direction.toCSS(handle.getDirection())
        : (handle.getOperation() ?? "menu");
    return new Map(
      handles.filter((handle) => handle.isShown()).map((handle) => [getName(handle), handle]),
    );
  }

  /** Where a handle is, or the place this many millimetres from it. */
  handle(name: string, dx = 0, dy = 0): Point {
    const handle = this.getHandles().get(name);
    if (handle === undefined) throw new Error(`There is no handle "${name}"`);
    const center = Point.ORIGIN.transform(handle.getSceneTransform());
    return this.fromScene(center.add(new Point(dx, dy).scale(this.editor.viewport.scale)));
  }

  locate(place: Place): Point {
    if (place instanceof Point) return place;
    return this.fromScene(
      new Point(...place).transform(this.editor.getPageNode(this.page)!.getSceneTransform()),
    );
  }

  down(place: Place, press: Press = {}): this {
    // Long after the last one, so that two taps are no double tap.
    this.time += 1000;
    return this.send("pointerdown", place, press);
  }

  wait(milliseconds: number): this {
    this.time += milliseconds;
    return this;
  }

  move(place: Place, press: Press = {}): this {
    return this.send("pointermove", place, press);
  }

  up(press: Press = {}): this {
    return this.send("pointerup", null, press);
  }

  cancel(press: Press = {}): this {
    return this.send("pointercancel", null, press);
  }

  /** Modifier keys are pressed once the pointer is down. */
  drag(from: Place, to: Place, press: Press = {}): this {
    const target = this.locate(to);
    this.down(from, { finger: press.finger }).move(target, press);
    this.time += 1000;
    return this.up(press);
  }

  tap(place: Place, press: Press = {}): this {
    return this.down(place, press).up(press);
  }

  doubleTap(place: Place, press: Press = {}): this {
    return this.tap(place, press).send("pointerdown", place, press).up(press).skipFades();
  }

  /** Two fingers go down left and right of the place, and spread by the factor. */
  pinch(place: Place, factor: number): this {
    const center = this.locate(place);
    const [first, second] = [{ finger: 1 }, { finger: 2 }];
    this.down(center.translate(-30, 0), first).down(center.translate(30, 0), second);
    this.move(center.translate(-30 * factor, 0), first).move(
      center.translate(30 * factor, 0),
      second,
    );
    return this.up(first).up(second);
  }

  wheel(place: Place, deltaY: number): this {
    const { x: clientX, y: clientY } = this.locate(place);
    this.canvas.dispatchEvent(
      new window.WheelEvent("wheel", { bubbles: true, cancelable: true, clientX, clientY, deltaY }),
    );
    return this.draw();
  }

  /** Returns whether the editor has handled it. */
  key(key: string, init: KeyboardEventInit = {}): boolean {
    const isHandled = this.editor.handleKey(new KeyboardEvent("keydown", { key, ...init }));
    this.draw();
    return isHandled;
  }

  /** Checks that the action changes the design, as exactly one step that can be undone and redone. */
  step(action: () => unknown): void {
    const read = () => getStored(this.editor.getComposition()!);
    const before = read();
    this.start();
    action();
    const after = read();
    const selected = this.editor.getSelectedElements();
    expect(after, "the design changes").not.toEqual(before);
    this.history.undo();
    expect(read(), "after undo").toEqual(before);
    expect(this.history.canUndo(), "a second step").toBe(false);
    this.history.redo();
    expect(read(), "after redo").toEqual(after);
    this.select(...selected);
  }

  private fromScene(point: Point): Point {
    const { x, y, width, height } = this.canvas.getBoundingClientRect();
    return point.scale(1 / getDevicePixelRatio()).translate(x + width / 2, y + height / 2);
  }

  private send(type: string, place: Place | null, { finger = 0, ...init }: Press): this {
    const position =
      place === null ? (this.positions.get(finger) ?? Point.ORIGIN) : this.locate(place);
    this.positions.set(finger, position);
    const event = new window.PointerEvent(type, {
      bubbles: true,
      cancelable: true,
      clientX: position.x,
      clientY: position.y,
      pointerId: finger + 1,
      pointerType: finger === 0 ? "mouse" : "touch",
      isPrimary: finger <= 1,
      ...init,
    });
    // A busy machine must not make a long press of a tap.
    Object.defineProperty(event, "timeStamp", { value: this.time++ });
    this.canvas.dispatchEvent(event);
    return this.draw();
  }
}
