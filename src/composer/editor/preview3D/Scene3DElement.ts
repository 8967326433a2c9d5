import type { Engine } from "@babylonjs/core/Engines/engine";
import type { Scene } from "@babylonjs/core/scene";
import { i18n } from "@/zirca/i18n";
import { type Signal, signal } from "@/zirca/Signal";
import { CanvasElement } from "@/zirca-ui/CanvasElement";
import { isPointerAPISupported } from "@/zirca-ui/PointerEvent";
import type { View3D } from "../../model/View3D";
import type { ViewModel2D } from "../../model/ViewModel2D";
import { disposeUnfinished, get3DEngine, load3DEngine } from "../../preview3D/scene3DHelpers";
import { releaseCanvas } from "../canvases";
import { emulatePointerEvents } from "./emulatedPointers";
import { Scene3DLoadingOverlay } from "./Scene3DLoadingOverlay";

/** While nothing moves, one in so many is drawn, for whatever comes late: two a second on most screens. */
const FRAMES_AT_REST = 30;

/** The canvas of 3D views. It loads the engine for the first one, and keeps it for the next. */
export class Scene3DElement extends CanvasElement {
  /** Emits once; the element is of no use afterwards. */
  @signal readonly onContextLost!: Signal<Scene3DElement>;

  private engine: Engine | null = null;
  private view: View3D | null = null;
  private scene: Scene | null = null;
  private loading: Promise<void> = Promise.resolve();
  /** Counts the views asked for: a scene that arrives for an earlier one is disposed of. */
  private request = 0;
  /** Each needs the engine to its end, also when nobody waits for it any more. */
  private unfinishedScenes = 0;
  private isReleased = false;
  /** Counts those of the render loop in which nothing has moved. */
  private framesAtRest = 0;
  private readonly renderer = () => this.renderChanges();

  /** Completes when the view shows, or when another was asked for. After a failure there is no view. */
  setScene(view: View3D | null, printModel: ViewModel2D | null = null): Promise<void> {
    if (view === this.view) return this.loading;
    this.clearScene();
    this.view = view;
    if (view !== null && printModel !== null) this.loading = this.build(view, printModel);
    return this.loading;
  }

  clearScene(): void {
    this.request++;
    this.view = null;
    this.loading = Promise.resolve();
    this.removeClass("ready");
    const { engine, scene } = this;
    engine?.hideLoadingUI();
    if (engine === null || scene === null) return;
    this.scene = null;
    engine.stopRenderLoop(this.renderer);
    scene.dispose();
    engine.clear({ r: 0, g: 0, b: 0, a: 0 }, true, true);
  }

  render(): void {
    this.scene?.render(false);
  }

  /** Another size has wiped the canvas. */
  override redraw(): void {
    super.redraw();
    this.render();
  }

  /** Only after `load3DEngine`. */
  getEngine(): Engine {
    if (this.engine !== null) return this.engine;
    const library = get3DEngine();
    if (!isPointerAPISupported()) emulatePointerEvents(this, library);
    // Browsers allow only a few contexts, and would otherwise keep this one until it is collected.
    const engine = new library.Engine(this.element, true, { loseContextOnDispose: true }, true);
    engine.loadingScreen = new Scene3DLoadingOverlay();
    // In reading order, and with a name: it takes the focus for the keys that turn the product.
    engine.canvasTabIndex = 0;
    this.element.setAttribute("role", "img");
    this.element.ariaLabel = i18n("composer.viewModels.preview3D");
    engine.enableOfflineSupport = false;
    engine.disableManifestCheck = true;
    engine.onContextLostObservable.addOnce(() => {
      this.releaseEngine();
      this.onContextLost.emit(this).clear();
    });
    this.engine = engine;
    return engine;
  }

  dispose(): void {
    this.releaseEngine();
    releaseCanvas(this);
  }

  /** Called for each frame. What stands still would only be drawn as it was, and warm the device. */
  private renderChanges(): void {
    const { scene } = this;
    const camera = scene?.activeCamera;
    camera?.update();
    const isMoving = camera?.hasMoved || !!scene?.animatables.length;
    if (isMoving || this.framesAtRest++ % FRAMES_AT_REST === 0) this.render();
  }

  private releaseEngine(): void {
    this.clearScene();
    this.isReleased = true;
    this.disposeUnusedEngine();
  }

  private disposeUnusedEngine(): void {
    if (!this.isReleased || this.unfinishedScenes > 0) return;
    this.engine?.dispose();
    this.engine = null;
  }

  private async build(view: View3D, printModel: ViewModel2D): Promise<void> {
    const { request } = this;
    const isWanted = () => request === this.request;
    let scene: Scene | undefined;
    try {
      const { Color4 } = await load3DEngine();
      if (!isWanted()) return;
      const engine = this.getEngine();
      this.unfinishedScenes++;
      scene = await view.createScene(engine, this.element, printModel).finally(() => {
        this.unfinishedScenes--;
      });
      if (isWanted()) await scene.whenReadyAsync();
      if (!isWanted()) return;
      scene.clearColor = new Color4(0, 0, 0, 0);
      this.scene = scene;
      this.framesAtRest = 0;
      engine.runRenderLoop(this.renderer);
      this.addClass("ready");
    } catch (error) {
      // Nobody waits for it any more.
      if (!isWanted()) return;
      this.clearScene();
      throw error;
    } finally {
      if (scene !== undefined && scene !== this.scene && !scene.isDisposed)
        disposeUnfinished(scene);
      this.disposeUnusedEngine();
    }
  }
}
