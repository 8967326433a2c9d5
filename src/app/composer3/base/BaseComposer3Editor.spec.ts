import { AsyncPipe } from "@angular/common";
import { Component, inject, type Provider } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { provideNoopAnimations } from "@angular/platform-browser/animations";
import { ActivatedRoute, Router } from "@angular/router";
import { beforeAll, describe, expect, it, onTestFinished, vi } from "vitest";
import { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { ComposerComponent } from "@/composer/screen/ComposerComponent";
import { addPicture, useTestFont } from "@/composer/testing/designs";
import { createQuarters } from "@/composer/testing/drawings";
import { find } from "@/vrx-ui/testing/driver";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { CartItemService } from "../../cart/CartItemService";
import { CartService } from "../../cart/CartService";
import { ConfirmQuitDecision } from "../../composer/confirm/ConfirmQuitDecision";
import { ProjectService } from "../../project/ProjectService";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { QuitAppService } from "../../services/device/QuitAppService";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { DialogService } from "../../services/dialog/DialogService";
import { openLiveRegion } from "../../services/liveRegion";
import { CssUtilsService } from "../../services/platform/CssUtilsService";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { SideNavigationService } from "../../services/SideNavigationService";
import { renderWidgets } from "../../shared/testing/widgets";
import { useShop } from "../../testing/application";
import { stub } from "../../testing/stub";
import { Composer3Service } from "../core/Composer3Service";
import { FakeLayout } from "../testing/FakeLayout";
import { Composer3EditorUI } from "../ui/Composer3EditorUI";
import { BaseComposer3Editor } from "./BaseComposer3Editor";

const [CANVAS, MUG, BOOK] = [1001, 1005, 1017];

useShop();
beforeAll(() => useTestFont());

@Component({
  imports: [AsyncPipe, Composer3EditorUI, ComposerComponent],
  template: `
    <composer3-editor-ui style="height: 500px">
      <composer class="editorUi-mainContent" [project]="project$ | async" />
    </composer3-editor-ui>
  `,
})
class Screen extends BaseComposer3Editor {
  protected override readonly activatedRoute = inject(ActivatedRoute);
  readonly confirmLeaveMessage = "";
  isReady = false;
  protected connectEvents(): void {}
  protected onInit(): void {
    this.isReady = true;
  }
}

const newItem = (productId = MUG) =>
  new CompositionCartItem(
    0,
    qem.portfolio.portfolio.getProductWithFallbackToGroupIdAndOptions(productId, null, {}),
  );

function show(findItem: () => Promise<CompositionCartItem> = async () => newItem()) {
  const calls = {
    addItem: vi.fn(async (item) => item),
    gotoCart: vi.fn(async () => {}),
    askToLeave: vi.fn(),
    save: vi.fn(async () => true),
  };
  const nothing = () => {};
  const fake = <T>(provide: new (...args: never[]) => T, useValue: NoInfer<T>): Provider => ({
    provide,
    useValue,
  });
  const layout = new FakeLayout("portrait");
  const rendered = renderWidgets(Screen, {
    providers: [
      provideNoopAnimations(),
      { provide: ActivatedRoute, useValue: stub<ActivatedRoute>({}) },
      { provide: CssUtilsService, useValue: layout },
      fake(
        CartItemService,
        stub({ getCartItemForActivatedRoute: findItem, removeCartItem: () => true }),
      ),
      fake(
        CartService,
        stub({ addItem: calls.addItem, getCart: () => stub({ isEmpty: () => true }) }),
      ),
      fake(ConfirmService, stub({})),
      fake(SideNavigationService, stub({})),
      fake(DeviceStatusService, stub({ getDeviceOnline: () => true, addOnlineListener: nothing })),
      fake(DialogService, stub({ openWithPromiseEx: calls.askToLeave })),
      fake(
        ProjectService,
        stub({
          tenzoProjectHasUnsavedChanges: async () => true,
          tenzoIsUnsaved: () => true,
          isInCart: () => false,
          tenzoSaveProject: calls.save,
        }),
      ),
      fake(QuitAppService, stub({ setQuitAppListener: nothing, removeQuitAppListener: nothing })),
      fake(
        WorkflowService,
        stub({ lockScreen: nothing, setupDefaultScreenLock: nothing, gotoCart: calls.gotoCart }),
      ),
    ],
  });
  return { ...rendered, calls, layout, service: TestBed.inject(Composer3Service) };
}

/** An editor on a phone, with one selected photo and an empty history. */
async function open() {
  const shown = show();
  const { screen } = shown;
  await expect.poll(() => screen.isReady).toBe(true);
  const composition = screen.project$.value!.getComposition();
  const element = addPicture(composition.getPage(0), [10, 10, 60, 40], await createQuarters());
  screen.resetTransactionStack();
  screen.composerEditor!.setSelectedElement(element);
  const design = () => JSON.stringify(composition.getPage(0));
  const editInPanel = () => {
    screen.openUiPanel("croppingEditor");
    shown.set({});
    element.setCropRotation(30);
    element.setEnhance(!element.isEnhance());
  };
  return { ...shown, element, design, before: design(), editInPanel };
}

it("tells screen readers of photos and texts that come and go", async () => {
  const { screen, element } = await open();
  const expectNews = (text: string) =>
    expect.poll(() => openLiveRegion().textContent).toMatch(text);
  await expectNews("Photos ajoutées\u00a0: 1");
  element.remove();
  screen.commit();
  await expectNews("Photos retirées\u00a0: 1");
  screen.undo();
  await expectNews("Action annulée. Photos ajoutées\u00a0: 1");
});

it("names the file when an empty place is given one that is no photo", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const { screen, element } = await open();
  const files = new DataTransfer();
  files.items.add(new File(["No picture"], "ticket.pdf"));
  const chooser = vi.spyOn(HTMLInputElement.prototype, "click").mockImplementation(function (
    this: HTMLInputElement,
  ) {
    this.files = files.files;
    this.dispatchEvent(new Event("change"));
  });
  onTestFinished(() => chooser.mockRestore());
  screen.composerEditor!.onSelectPicture.emit(element.clear());
  await expect.poll(() => document.body.textContent).toContain("ticket.pdf");
});

describe("a panel on a phone", () => {
  it("confirmed is one undo step, and never writes its lock into the design", async () => {
    const { screen, element, design, before, editInPanel } = await open();
    editInPanel();
    expect([screen.composerConfig!.selection, element.getRestrictions()]).toEqual([false, []]);
    find("modal-confirm-bar button", 1).click();
    expect(screen.composerConfig).toMatchObject({ selection: true, autoCommitTransforms: true });
    expect(design()).not.toBe(before);
    screen.undo();
    expect([design(), screen.canUndo()]).toEqual([before, false]);
  });

  it.each([
    ["its cancel button", () => find("modal-confirm-bar button").click()],
    ["Escape", () => nuvel.ui.layers.end("escape")],
    ["Back", () => nuvel.ui.layers.end("back")],
  ])("is rolled back by %s", async (_, backOut) => {
    const { editInPanel, design, before, screen } = await open();
    editInPanel();
    backOut();
    expect([design(), screen.canUndo(), screen.isMobilePanelOpen$.value]).toEqual([
      before,
      false,
      false,
    ]);
  });

  it.each<[string, (editor: Awaited<ReturnType<typeof open>>) => unknown]>([
    ["another layout", ({ layout }) => layout.turnTo("desktop")],
    ["an order", ({ screen }) => screen.addToCart()],
    ["the wish to close the window", () => nuvel.ui.layers.leave("quit")],
    ["the end of the screen", ({ fixture }) => fixture.destroy()],
  ])("counts, as one undo step, when it is ended by %s", async (_, interrupt) => {
    const editor = await open();
    editor.editInPanel();
    const edited = editor.design();
    await interrupt(editor);
    const { screen, design, before } = editor;
    expect([design(), screen.isMobilePanelOpen$.value]).toEqual([edited, false]);
    screen.undo();
    expect([design(), screen.canUndo()]).toEqual([before, false]);
  });

  it("closes when its picture is no longer selected, and a desktop's panel doesn't open", async () => {
    const { screen } = await open();
    screen.openUiPanel("pictureEditorsDesktop");
    expect(screen.activeUIPanel).toBeNull();
    screen.openUiPanel("imageFilters");
    screen.composerEditor!.setSelectedElement(null);
    expect([screen.selectedPicture, screen.composer3Ui.panelOpen]).toEqual([null, false]);
  });
});

describe("a new text", () => {
  async function addText() {
    const editor = await open();
    const { screen, element } = editor;
    editor.layout.turnTo("desktop");
    const page = element.getPage()!;
    page.setAutoLayouting(false);
    screen.resetTransactionStack();
    screen.composerEditor!.setSelectedElement(page.addTextElement());
    screen.commit();
    screen.editNewText();
    editor.set({});
    return { ...editor, countTexts: () => page.getTextElements().length };
  }

  it("that stays empty leaves no trace in the history when its panel ends", async () => {
    const { screen, countTexts } = await addText();
    expect(countTexts()).toBe(1);
    nuvel.ui.layers.end("escape");
    expect([countTexts(), screen.canUndo(), screen.canRedo()]).toEqual([0, false, false]);
  });

  it("that stays empty goes as a step of its own where others have followed", async () => {
    const { screen, countTexts, element } = await addText();
    element.setX(25);
    screen.commit();
    screen.onComposerViewModelChanged("preview");
    expect([countTexts(), element.getX()]).toEqual([0, 25]);
    screen.undo();
    expect([countTexts(), element.getX()]).toEqual([1, 25]);
  });

  it("that stays empty goes before the question whether to leave", async () => {
    const { screen, calls, countTexts } = await addText();
    calls.askToLeave.mockImplementation(async () => {
      expect(countTexts()).toBe(0);
      return ConfirmQuitDecision.DontQuit;
    });
    expect(await screen.canDeactivate()).toBe(false);
  });
});

describe("leaving with unsaved changes", () => {
  it.each([
    ["staying", ConfirmQuitDecision.DontQuit, async () => true, false],
    ["discarding", ConfirmQuitDecision.DiscardChanges, async () => false, true],
    ["a cancelled save", ConfirmQuitDecision.SaveAndQuit, async () => false, false],
    [
      "a failed save",
      ConfirmQuitDecision.SaveAndQuit,
      () => Promise.reject(new Error("Full")),
      false,
    ],
  ])("by %s", async (_, decision, save, mayLeave) => {
    const { screen, calls } = await open();
    calls.askToLeave.mockResolvedValue(decision);
    calls.save.mockImplementation(save);
    expect(await screen.canDeactivate()).toBe(mayLeave);
  });
});

describe("ordering", () => {
  it("twice at once adds one item; leaving then asks only after a further edit", async () => {
    const { screen, calls, element } = await open();
    calls.askToLeave.mockResolvedValue(ConfirmQuitDecision.DontQuit);
    await Promise.all([screen.addToCart(), screen.addToCart()]);
    expect(calls.addItem).toHaveBeenCalledOnce();
    expect(await screen.canDeactivate()).toBe(true);
    element.setCropRotation(30);
    expect(await screen.canDeactivate()).toBe(false);
  });

  it.each([
    ["an error is shown", new Error("No server"), true],
    ["a refusal is not", { value: "$escape" }, false],
  ])("can be tried again, and %s", async (_, reason, isShown) => {
    const { screen, calls } = await open();
    calls.addItem.mockRejectedValueOnce(reason);
    await screen.addToCart();
    expect(calls.gotoCart).not.toHaveBeenCalled();
    expect(TestBed.inject(ToasterService).getActiveToast() !== null).toBe(isShown);
    await screen.addToCart();
    expect(calls.gotoCart).toHaveBeenCalledOnce();
  });

  it("ends with the editor while it is still being checked", async () => {
    const { screen, calls, fixture } = await open();
    vi.spyOn(screen, "askOrderQuestions").mockImplementation(async () => {
      fixture.destroy();
      return true;
    });
    await screen.startOrder();
    expect(calls.addItem).not.toHaveBeenCalled();
  });
});

describe("the cart item", () => {
  it("that lies in the cart is left without a question until it changes", async () => {
    const item = newItem();
    item.setId(5);
    const { screen, calls } = show(async () => item);
    calls.askToLeave.mockResolvedValue(ConfirmQuitDecision.DontQuit);
    await expect.poll(() => screen.isReady).toBe(true);
    expect(await screen.canDeactivate()).toBe(true);
    await item.setOptions({ color: "red" });
    expect(await screen.canDeactivate()).toBe(false);
  });

  it("that was set last is the one shown and saved, whichever loads first", async () => {
    const { screen, service } = await open();
    const [slow, quick] = [newItem(BOOK), newItem()];
    const project = await quick.getProject();
    await Promise.all([screen.setCartItem(slow), screen.setCartItem(quick)]);
    expect(screen.project$.value).toBe(project);
    expect(service.getActiveCartItem()).toBe(quick);
    expect(service.compositionSnapshot).toBe(project.getComposition());
  });

  it("whose option brings another design brings that one's layouts", async () => {
    const item = newItem(CANVAS);
    const { screen } = show(async () => item);
    await expect.poll(() => screen.isReady).toBe(true);
    expect(screen.pageHasLayouts).toBe(false);
    await item.setOptions({ motif: "collage" });
    await expect.poll(() => screen.pageHasLayouts).toBe(true);
  });

  it("is saved once its design fits the options that were chosen last", async () => {
    const item = newItem(CANVAS);
    const { screen, service, calls } = show(async () => item);
    await expect.poll(() => screen.isReady).toBe(true);
    let saved: string | null = null;
    calls.save.mockImplementation(async () => {
      saved = screen.project$.value!.getOption("motif");
      return true;
    });
    void item.setOptionValue("motif", "collage");
    await service.saveProject();
    expect(saved).toBe("collage");
  });

  it.each([
    ["that can't be loaded leads to the start page, which says so", new TypeError("Offline"), true],
    ["that its address doesn't name leads there without a word", new Error("No product"), false],
  ])("%s", async (_, error, isSaid) => {
    show(() => Promise.reject(error));
    const navigate = vi.spyOn(TestBed.inject(Router), "navigateByUrl").mockResolvedValue(true);
    await expect.poll(() => navigate).toHaveBeenCalledWith("/", { replaceUrl: true });
    expect(document.getElementById("loading-screen")).toBeNull();
    await expect.poll(() => TestBed.inject(ToasterService).getActiveToast() !== null).toBe(isSaid);
  });

  it("gets the smallest count that is enough, else the largest", async () => {
    const { service } = await open();
    const book = newItem(BOOK);
    const counts = service.getSortedValidItemCounts(book, "pagecount");
    const fit = (need: number) => service.findFittingStepForOption(book, "pagecount", need);
    expect([counts[0], counts[0] + 1, 9999].map(fit)).toEqual([
      counts[0],
      counts[1],
      counts.at(-1),
    ]);
  });

  it("is checked as last time when no checks are named", async () => {
    const { screen, service } = await open();
    const item = screen.cartItem$.value;
    screen.targetPage!.addTextElement();
    const failures = async (checks?: []) => (await service.validate(item, checks)).hasFailures();
    expect([await failures(), await failures([]), await failures()]).toEqual([true, false, false]);
  });
});
