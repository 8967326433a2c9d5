import { expect, it } from "vitest";
import { CartItemService } from "../../../cart/CartItemService";
import { CartService } from "../../../cart/CartService";
import { ProjectService } from "../../../project/ProjectService";
import { ConfirmService } from "../../../services/dialog/ConfirmService";
import { WorkflowService } from "../../../services/routing/WorkflowService";
import { renderWidgets } from "../../../shared/testing/widgets";
import { stub } from "../../../testing/stub";
import { EditorContinueDialog } from "./EditorContinueDialog";

it.each([
  ["saves before it adds the book", {}, ["check", "save", "add", "cart"]],
  ["asks about photos without a place", { missing: 69 }, ["ask", "check", "save", "add", "cart"]],
  ["ends where the customer goes back to correct", { passes: false }, ["check"]],
  ["adds nothing when a forced save is refused", { isSaved: false }, ["check", "save"]],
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
  const { useOnlinecart, isSaved, passes, missing } = {
    ...{ useOnlinecart: false, isSaved: true, passes: true, missing: 0 },
    ...circumstances,
  };
  const steps: string[] = [];
  const step = async (name: string) => void steps.push(name);
  const item = stub<qem.cart.CompositionCartItem>({});
  const olderServices = {
    async checkDesign() {
      await step("check");
      return passes;
    },
    countMissingPictures: () => missing,
    startUpselling: async () => item,
    addItemToCart: () => step("add"),
    setProductChanged() {},
    getCoverTitle: () => "Été",
  };
  const projects = stub<ProjectService>({
    isCurrentProjectOnline: () => false,
    setCurrentProject() {},
    async handleProjectSavingFromWizard(_item, online) {
      await step(online ? "save online" : "save");
      if (!isSaved) await Promise.reject();
    },
  });
  const { screen } = renderWidgets(EditorContinueDialog, {
    providers: [
      { provide: "$injector", useValue: { get: () => olderServices } },
      { provide: ProjectService, useValue: projects },
      {
        provide: ConfirmService,
        useValue: stub<ConfirmService>({ confirm: () => step("ask").then(() => true) }),
      },
      { provide: CartService, useValue: stub<CartService>({ useOnlinecart }) },
      { provide: CartItemService, useValue: stub<CartItemService>({ removeCartItem: () => true }) },
      {
        provide: WorkflowService,
        useValue: stub<WorkflowService>({ gotoCart: () => step("cart") }),
      },
    ],
  });
  screen.cartItem = item;
  await screen.toCart();
  expect(steps).toEqual(expected);
});
