import { describe, expect, it, onTestFinished, vi } from "vitest";
import "../../shared/directives/nuvelDialog";
import "../../shared/filters/filters";
import { addTemplates } from "../../services/templateCache";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import { useShop } from "../../testing/application";
import "./UpsellingDialog";
import type { UpsellingDialogController } from "./UpsellingDialog";
import "./UpsellingService";
import type { UpsellingStep } from "./upsellingSteps";

type Item = qem.cart.CompositionCartItem;
type Selector = NonNullable<UpsellingStep["selector"]>;

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
useShop();

const PHOTO_GRID = 1010;

/** Starts the upselling of a grid that is 200 mm wide, and is also sold at 300 mm. */
async function startUpselling() {
  const product = await qem.portfolio.portfolio.loadProduct(PHOTO_GRID);
  await qem.cart.loadDesignModel(product);
  const item = new qem.cart.CompositionCartItem(0, product);
  await item.createComposition();

  const answers: string[] = [];
  const widthOf = (answer: Item | null) =>
    answer?.getComposition()?.getPages()[0].getSize().getWidth();
  const composer = {
    upsellingListeners: new nuvel.ListenerList<Item>(),
    upsellingDialogClosed: (answer: Item) => answers.push(`order ${widthOf(answer)}`),
    upsellingDialogReturned: (answer: Item | null) =>
      answers.push(answer ? `edit ${widthOf(answer)}` : "cancel"),
  };
  const showFailureToast = vi.fn();
  const { compile } = startOlderFramework({
    ComposerService: composer,
    ToasterService: { showFailureToast },
  });
  const { scope, element } = compile("<upselling-dialog nuvel-dialog></upselling-dialog>");
  onTestFinished(() => scope.$destroy());
  const dialog = element.controller("upsellingDialog") as UpsellingDialogController;
  const widget = nuvel.ui.get(element[0], nuvel.ui.Dialog)!;
  const settle = () => expect.poll(() => dialog.isBusy).toBe(false);
  const order = () => {
    composer.upsellingListeners.trigger(item);
    return settle();
  };
  const chooseLarger = () =>
    new Promise((resolve) => {
      const selector = nuvel.ui.get<Selector>(element.find(".selector-area > *")[0])!;
      selector.onSelected().add(resolve);
      element.find('[value="300"]')[0].click();
    });
  await order();
  return { item, dialog, widget, answers, showFailureToast, settle, order, chooseLarger };
}

type Run = Awaited<ReturnType<typeof startUpselling>>;

async function reachPreview({ dialog, settle, chooseLarger }: Run) {
  await chooseLarger();
  dialog.next();
  dialog.next();
  await settle();
  expect(dialog.showPreview).toBe(true);
}

describe("the upselling answers once", () => {
  it.each<[string, boolean, (run: Run) => unknown, string]>([
    ["going on", false, ({ dialog }) => dialog.next(), "order 200"],
    ["going back", false, ({ dialog }) => dialog.undo(), "cancel"],
    ["closing", false, ({ widget }) => widget.dismiss(), "cancel"],
    ["accepting the preview", true, ({ dialog }) => dialog.acceptPreview(), "order 300"],
    ["editing the preview", true, ({ dialog }) => dialog.edit(), "edit 300"],
    ["closing the preview", true, ({ widget }) => widget.dismiss(), "cancel"],
  ])("to %s twice", async (_, isInPreview, act, answer) => {
    const run = await startUpselling();
    if (isInPreview) await reachPreview(run);
    act(run);
    act(run);
    await run.settle();
    expect([run.answers, run.widget.isOpen()]).toEqual([[answer], false]);
    expect(run.item.getOptions()["width"]).toBe("200");
  });

  it("when the design can't be converted, and offers the step again", async () => {
    const run = await startUpselling();
    await run.chooseLarger();
    vi.spyOn(console, "error").mockImplementationOnce(() => {});
    vi.spyOn(qem.cart.CompositionCartItem.prototype, "convertComposition").mockRejectedValueOnce(
      new Error("offline"),
    );
    run.dialog.next();
    await run.settle();
    expect(run.answers).toEqual(["cancel"]);
    expect(run.showFailureToast).toHaveBeenCalledOnce();
    await run.order();
    expect(run.widget.isOpen()).toBe(true);
  });
});

it("returns from the preview to the offer, and makes no offer after its end", async () => {
  const run = await startUpselling();
  await reachPreview(run);
  run.dialog.undo();
  expect([run.dialog.showPreview, run.widget.isOpen()]).toEqual([false, true]);
  run.dialog.next();
  await run.settle();
  run.dialog.cancel();
  await run.order();
  await reachPreview(run);
  run.dialog.edit();
  await run.order();
  expect([run.answers, run.widget.isOpen()]).toEqual([["cancel", "edit 300", "order 200"], false]);
});
