import { onTestFinished, vi } from "vitest";
import { clearStage, show, TestPointer } from "@/nuvel/ui/testing/pointer";
import { type Box, createItem } from "../../testing/designs";

type Element = qem.composition.Element;

/** Millimetres in the shown view. */
export type Spot = readonly [x: number, y: number];

/** A real editor in the document, worked as a user does. It is destroyed with its test. */
export class EditorDriver {
  readonly editor = new qem.composer.Editor(
    show('<div style="position: fixed; left: 0; top: 0; width: 400px; height: 300px"></div>'),
  );

  /** The texts of the toasts so far. */
  readonly toasts: string[] = [];

  constructor(composition: qem.composition.Composition) {
    const toaster: qem.notification.Toaster = new qem.notification.NuvelUiToaster();
    toaster.toast = async (_, { message }) => {
      this.toasts.push(message);
      return new nuvel.ui.Toast();
    };
    const spy = vi.spyOn(qem.runtime.Runtime.get(), "getToaster").mockReturnValue(toaster);
    const item = composition.getCartItem();
    if (item) this.editor.setCartItem(item);
    else this.editor.setComposition(composition);
    onTestFinished(() => {
      if (!this.editor.isDestroyed()) this.editor.destroy();
      spy.mockRestore();
      clearStage();
    });
  }

  /** Needs `useShop`. */
  static async open(productId: number, viewIndex = 0): Promise<EditorDriver> {
    const { composition } = await createItem(productId);
    const driver = new EditorDriver(composition);
    driver.editor.setView(composition.getView(viewIndex));
    return driver;
  }

  get page(): qem.composition.Page {
    return this.editor.getSelectedPage()!.getPage();
  }

  /** The design and options as they would be saved. */
  getStored(): string {
    return JSON.stringify([
      this.editor.getComposition()?.toObject(),
      this.editor.getCartItem()?.getOptions(),
    ]);
  }

  private toWindow([x, y]: Spot): [number, number] {
    return [this.editor.mapX(x), this.editor.mapY(y)];
  }

  /** Presses at the first spot and moves through the others. Returns what lets go. */
  press(
    spots: readonly Spot[],
    init: PointerEventInit = {},
    target = this.editor.getHud().element,
  ): () => void {
    const pointer = new TestPointer(init).down(target, ...this.toWindow(spots[0]));
    for (const spot of spots.slice(1)) pointer.move(...this.toWindow(spot));
    return () => pointer.up(...this.toWindow(spots[spots.length - 1]));
  }

  drag(spots: readonly Spot[], init?: PointerEventInit): this {
    this.press(spots, init)();
    return this;
  }

  tap(spot: Spot, init?: PointerEventInit): this {
    return this.drag([spot], init);
  }

  /** Both taps have one time: on a busy machine the second would come too late. */
  doubleTap(spot: Spot): this {
    const time = vi.spyOn(Event.prototype, "timeStamp", "get").mockReturnValue(performance.now());
    this.tap(spot).tap(spot);
    time.mockRestore();
    return this;
  }

  /** Drags data from outside the editor to a spot. */
  drop(data: Readonly<Record<string, unknown>>, spot: Spot): this {
    const source = new nuvel.ui.Component(show("<div></div>"));
    source.onPointerDown().add((down) => {
      const drag = down.createDragContext<nuvel.ui.NuvelDragContext>();
      for (const [key, value] of Object.entries(data)) drag.setData(key, value);
      drag.start();
    });
    this.press([[-50, -50], spot], {}, source.element)();
    return this;
  }

  dropPictures(pictures: readonly nuvel.io.Picture[], spot: Spot): this {
    return this.drop({ "qem.picture": pictures[0], "qem.pictures": pictures }, spot);
  }

  run(...actionNames: readonly string[]): this {
    for (const name of actionNames) this.editor.getAction(name).execute();
    return this;
  }

  /** Resolves when no command is loading any more. */
  async settle(): Promise<void> {
    do await new Promise((resolve) => setTimeout(resolve));
    while (this.editor.isBusy());
  }

  /** Returns the number of steps. */
  repeat(name: "undo" | "redo"): number {
    let steps = 0;
    for (; this.editor.getAction(name).isEnabled(); steps++) this.run(name);
    return steps;
  }
}

/** Rounded to a hundredth of a millimetre. */
export function getBox(element: Element): Box {
  const round = (value: number) => Math.round(value * 100) / 100;
  return [
    round(element.getX()),
    round(element.getY()),
    round(element.getWidth()),
    round(element.getHeight()),
  ];
}

/** Presses a button of the open dialog by its message key. */
export function pressDialogButton(key: string): void {
  const buttons = [...document.querySelectorAll<HTMLElement>(".nuvel-ui-dialog .buttons > *")];
  const button = buttons.find((each) => each.textContent === nuvel.message(key));
  if (!button) throw new Error(`No dialog shows the button ${key}`);
  button.click();
}
