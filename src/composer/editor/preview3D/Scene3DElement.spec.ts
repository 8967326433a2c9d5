import type { Scene } from "@babylonjs/core/scene";
import { expect, it, onTestFinished, vi } from "vitest";
import { EMPTY_NAME } from "../../model/View";
import { View3D } from "../../model/View3D";
import { ViewModel3D } from "../../model/ViewModel3D";
import { load3DEngine } from "../../preview3D/scene3DHelpers";
import { EditorDriver } from "../../testing/EditorDriver";

const library = await load3DEngine();

/** An editor with a 3D view whose scenes arrive when the test says so. */
function open() {
  const { editor } = EditorDriver.open();
  const orders: { scene: Scene; deliver(): void; fail(error: Error): void }[] = [];
  const view = new View3D(EMPTY_NAME, (engine) => {
    const scene = new library.Scene(engine);
    new library.ArcRotateCamera("camera", 0, 0, 1, library.Vector3.Zero(), scene);
    return new Promise((resolve, fail) =>
      orders.push({ scene, deliver: () => resolve(scene), fail }),
    );
  });
  const model = new ViewModel3D("solid", EMPTY_NAME, [view]);
  const order = async (action: () => void = () => editor.setViewModel(model)) => {
    const count = orders.length;
    action();
    await expect.poll(() => orders.length).toBe(count + 1);
    return orders[count];
  };
  const getState = () =>
    `${editor.valueOf().className}|${editor.querySelector(".preview3D")?.valueOf().className}`;
  return { editor, order, getState };
}

it("runs only the last of several slow scenes, and frees the engine with the editor", async () => {
  const { editor, order, getState } = open();
  const first = await order();
  editor.restoreViewModel(null);
  const second = await order();
  first.deliver();
  await expect.poll(() => first.scene.isDisposed).toBe(true);
  expect(getState()).toBe("loading|preview3D");

  second.deliver();
  await expect.poll(getState).toBe("|preview3D ready");
  expect(second.scene.getEngine().activeRenderLoops).toHaveLength(1);
  editor.dispose();
  expect([second.scene.isDisposed, library.Engine.Instances]).toEqual([true, []]);
});

it("keeps the engine for a scene that is still being built when the editor closes", async () => {
  const { editor, order } = open();
  const { scene, deliver } = await order();
  editor.dispose();
  // The engine draws the material's table of reflections, and would fail where nobody hears of it.
  const { environmentBRDFTexture } = new library.PBRMaterial("late", scene);
  await expect.poll(() => environmentBRDFTexture?.isReady()).toBe(true);
  deliver();
  await expect.poll(() => library.Engine.Instances).toEqual([]);
});

it("tries a failed view again, and recovers from a lost context", async () => {
  const errors = vi.spyOn(console, "error").mockImplementation(() => {});
  onTestFinished(() => errors.mockRestore());
  const { order, getState } = open();
  (await order()).fail(new Error("offline"));
  await expect.poll(getState).toBe("|preview3D");
  expect(errors).toHaveBeenCalledOnce();

  const lost = await order();
  lost.deliver();
  await expect.poll(getState).toBe("|preview3D ready");
  const context = lost.scene.getEngine().getRenderingCanvas()!.getContext("webgl2")!;
  (await order(() => context.getExtension("WEBGL_lose_context")!.loseContext())).deliver();
  await expect.poll(getState).toBe("|preview3D ready");
  expect([lost.scene.isDisposed, library.Engine.Instances.length]).toEqual([true, 1]);
});

it("passes the mouse on to the engine in a web view without pointer events", async () => {
  const { GetPointerPrefix } = library.Tools;
  vi.stubGlobal("PointerEvent", undefined);
  onTestFinished(() => {
    vi.unstubAllGlobals();
    library.Tools.GetPointerPrefix = GetPointerPrefix;
  });
  const { order, getState } = open();
  const { scene, deliver } = await order();
  deliver();
  await expect.poll(getState).toBe("|preview3D ready");
  const heard: string[] = [];
  scene.onPrePointerObservable.add(({ event }) => heard.push(`${event.type} ${event.clientX}`));
  for (const [index, type] of ["mousedown", "mousemove", "mouseup"].entries()) {
    const init = { bubbles: true, clientX: index && 100, buttons: Number(type !== "mouseup") };
    scene.getEngine().getRenderingCanvas()!.dispatchEvent(new MouseEvent(type, init));
  }
  expect(heard).toEqual([
    "emulated-pointerdown 0",
    "emulated-pointermove 100",
    "emulated-pointerup 100",
  ]);
});
