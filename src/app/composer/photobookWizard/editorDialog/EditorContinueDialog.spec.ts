import { Router } from "@angular/router";
import { expect, it } from "vitest";
import { CartItemService } from "../../../cart/CartItemService";
import { CartService } from "../../../cart/CartService";
import { ProjectService } from "../../../project/ProjectService";
import { ConfirmService } from "../../../services/dialog/ConfirmService";
import { WorkflowService } from "../../../services/routing/WorkflowService";
import { ToasterService } from "../../../services/ToasterService";
import { renderWidgets } from "../../../shared/testing/widgets";
import { stub } from "../../../testing/stub";
import { ComposerService } from "../../ComposerService";
import { WizardService } from "../service/WizardService";
import { EditorContinueDialog } from "./EditorContinueDialog";

type Item = qem.cart.CompositionCartItem;

it.each([
  ["saves before it adds the book", {}, ["check", "save", "add", "cart"]],
  ["asks about photos without a place", { missing: 69 }, ["ask", "check", "save", "add", "cart"]],
  ["ends where the customer goes back to correct", { corrected: "book" }, ["check"]],
  [
    "checks the blank pages of a larger book",
    { offer: "larger" },
    ["check", "check larger", "save", "add", "cart"],
  ],
  [
    "leads back to the wizard, which fills the larger book",
    { offer: "larger", corrected: "larger" },
    ["check", "check larger", "fill 36 pages"],
  ],
  ["ends with the offers when they are cancelled", { refusal: null }, ["check"]],
  [
    "fills the larger book that the customer wants to change",
    { refusal: "larger" },
    ["check", "fill 36 pages"],
  ],
  [
    "leads to the editor with another offer that the customer wants to change",
    { refusal: "other" },
    ["check", "save", "edit other", "/composer"],
  ],
  ["adds nothing when a forced save is refused", { isSaved: false }, ["check", "save"]],
  ["tells of a failure", { failure: new Error("No room") }, ["check", "save", "tell"]],
  [
    "with the online cart adds first, and saves online",
    { useOnlinecart: true },
    ["check", "add", "save online", "cart"],
  ],
  [
    "with the online cart stays when the save is refused",
    { useOnlinecart: true, isSaved: false },
    ["check", "add", "save online"],
  ],
])("the way to the cart %s", async (_, circumstances, expected) => {
  const { useOnlinecart, isSaved, corrected, missing, offer, refusal, failure } = {
    ...{ useOnlinecart: false, isSaved: true, corrected: undefined, missing: 0 },
    ...{ offer: undefined, refusal: undefined, failure: undefined },
    ...circumstances,
  };
  const steps: string[] = [];
  const step = async (name: string) => void steps.push(name);
  const createItem = (name: string): Item => {
    const pageCount = name === "larger" ? 36 : 24;
    return Object.assign(Object.create(qem.cart.CompositionCartItem.prototype), {
      getId: () => 0,
      getOptions: () => ({ pagecount: String(pageCount) }),
      getComposition: () => ({ getPageCount: () => pageCount }),
      toString: () => name,
    });
  };
  const item = createItem("book");
  const composer = stub<ComposerService>({
    checkDesign: (checked) =>
      step(checked === item ? "check" : `check ${checked}`).then(() => `${checked}` !== corrected),
    async startUpselling() {
      if (refusal !== undefined) throw refusal && createItem(refusal);
      return offer ? createItem(offer) : item;
    },
    async addItemToCart() {
      if (failure) throw failure;
      await step("add");
      return item;
    },
    setProductChanged() {},
  });
  const projects = stub<ProjectService>({
    isCurrentProjectOnline: () => false,
    setCurrentProject() {},
    async handleProjectSavingFromWizard(_item, online) {
      await step(online ? "save online" : "save");
      if (!isSaved) await Promise.reject();
    },
  });
  const provide = <T>(type: abstract new (...args: never) => T, useValue: T) => ({
    provide: type,
    useValue,
  });
  const { screen } = renderWidgets(EditorContinueDialog, {
    providers: [
      { provide: "$injector", useValue: { get: () => ({}) } },
      provide(ComposerService, composer),
      provide(ProjectService, projects),
      provide(
        WizardService,
        stub<WizardService>({
          countMissingPictures: () => missing,
          getCoverTitle: () => "Été",
          setPageCount: (count) => void step(`fill ${count} pages`),
        }),
      ),
      provide(
        ConfirmService,
        stub<ConfirmService>({ confirm: () => step("ask").then(() => true as const) }),
      ),
      provide(CartService, stub<CartService>({ useOnlinecart })),
      provide(
        CartItemService,
        stub<CartItemService>({
          setCartItem<Edited>(edited: Edited) {
            step(`edit ${edited}`);
            return edited;
          },
        }),
      ),
      provide(WorkflowService, stub<WorkflowService>({ gotoCart: () => step("cart") })),
      provide(
        ToasterService,
        stub<ToasterService>({
          showFailureToast(text) {
            if (text === nuvel.message("app.editor.composer.order.failed")) step("tell");
            return undefined as never;
          },
        }),
      ),
      provide(Router, stub<Router>({ navigate: ([url]) => step(url as string).then(() => true) })),
    ],
  });
  screen.cartItem = item;
  await screen.toCart();
  expect(steps).toEqual(expected);
});
