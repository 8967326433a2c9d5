import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { Component } from "../component";
import type { NuvelDragContext } from "./nuvel-drag-context";
import "./nuvel-drag-context";
import "./file-drag-context";
import type { UiDragEvent } from "../events/gesture-events";
import { clearStage, show, TestPointer } from "../testing/pointer";
import { TransferMode } from "./transfer-mode";

const box = (id: string, left: number) =>
  `<div id="${id}" style="position: fixed; left: ${left}px; top: 0; width: 100px; height: 100px"><b style="display: block; height: 100%"></b></div>`;

const log: string[] = [];
let source: Component;
let target: Component;
let context: NuvelDragContext;

function note(component: Component): void {
  const add = (name: string) => () => log.push(`${name} ${component.getId()}`);
  component.onDragEnter().add(add("enter"));
  component.onDragLeave().add(add("leave"));
  component.onDragDrop().add(add("drop"));
}

/** Pulls the source far enough to be a drag and starts it. */
function pull(semaphore?: object): TestPointer {
  source.onPointerDown().addOnce((down) => {
    context = down.createDragContext<NuvelDragContext>(semaphore);
    context.onChange().add(() => log.push("change"));
    context
      .onDone()
      .add((done) => log.push(`done ${TransferMode.toEffect(done.getTransferMode())}`));
  });
  return new TestPointer().down(source.getElement(), 50, 50);
}

beforeEach(() => {
  show(`<div>${box("source", 0)}${box("target", 200)}${box("deaf", 400)}</div>`);
  source = new Component("source");
  target = new Component("target");
  log.length = 0;
  note(target);
});
afterEach(clearStage);

describe("a drag", () => {
  it("enters, leaves and drops on the component that accepts it", () => {
    target
      .onDragOver()
      .add((event: UiDragEvent) => (event.getDragContext() as NuvelDragContext).accept());
    const pointer = pull();
    context.start(TransferMode.COPY);
    pointer.move(250, 50).move(251, 50).move(450, 50).move(250, 50).up(250, 50);
    expect(log).toEqual([
      ...["change", "enter target", "change", "leave target", "change", "enter target"],
      ...["drop target", "done copy"],
    ]);
  });

  it("flies back from a component that does not accept it", async () => {
    target.onDragOver().add(() => log.push("over"));
    const visual = new Component();
    const pointer = pull();
    context.setVisual(visual).start();
    pointer.move(250, 60);
    expect(visual.getElement().getBoundingClientRect().x).toBe(250);
    pointer.up(250, 60);
    expect(log).toEqual(["over", "over", "done none"]);
    await expect.poll(() => visual.getElement().isConnected).toBe(false);
  });

  it("is the only one of its pointer, and of its source with a semaphore", () => {
    const semaphore = {};
    const pointer = pull(semaphore);
    context.start();
    const first = context;
    const second = pull(semaphore);
    context.start();
    expect(log).toEqual(["done none"]);
    expect(() => first.start()).toThrow(
      "A drag operation is already running on this pointer context",
    );

    // Every end frees the source.
    pointer.cancel();
    second.up(0, 0);
    pull(semaphore);
    log.length = 0;
    context.start();
    expect(log).toEqual([]);
  });
});

it("files from outside are handed over with the drop", () => {
  const names: string[] = [];
  target
    .onDragOver()
    .add((event: UiDragEvent) => (event.getDragContext() as NuvelDragContext).accept());
  target.onDragDrop().add((event: UiDragEvent) => {
    const files = (event.getDragContext() as NuvelDragContext).getFiles();
    names.push(...files.map((file) => file.name));
  });
  const dataTransfer = new DataTransfer();
  dataTransfer.items.add(new File([""], "a.jpg"));
  // Only the browser itself can set it outside of the start of a drag.
  Object.defineProperty(dataTransfer, "effectAllowed", { value: "all" });
  const send = (type: string, clientX: number) => {
    const init = { dataTransfer, clientX, clientY: 50, bubbles: true, cancelable: true };
    const event = new DragEvent(type, init);
    document.body.dispatchEvent(event);
    return event.defaultPrevented;
  };
  expect(send("dragover", 450)).toBe(false);
  expect(send("dragover", 250)).toBe(true);
  expect(send("drop", 250)).toBe(true);
  expect(names).toEqual(["a.jpg"]);
  expect(log).toEqual(["enter target", "drop target"]);
});

it("transfer modes read and write the browser's words", () => {
  for (const word of ["none", "copy", "link", "move", "copyMove", "linkMove", "copyLink", "all"]) {
    expect(TransferMode.toEffect(TransferMode.fromEffect(word))).toBe(word);
  }
  expect(TransferMode.fromEffect("uninitialized")).toBe(TransferMode.ANY);
});
