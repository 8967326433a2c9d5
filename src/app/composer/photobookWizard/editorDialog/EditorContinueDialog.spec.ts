import { expect, it } from "vitest";
import { CartItemService } from "../../../cart/CartItemService";
import { CartService } from "../../../cart/CartService";
import { ProjectService } from "../../../project/ProjectService";
import { WorkflowService } from "../../../services/routing/WorkflowService";
import { renderWidgets } from "../../../shared/testing/widgets";
import { stub } from "../../../testing/stub";
import { EditorContinueDialog } from "./EditorContinueDialog";

it.each([
  ["saves before it adds the book", false, true, ["save", "add", "cart"]],
  ["adds nothing when a forced save is refused", false, false, ["save"]],
  ["with the online cart adds first, and saves online", true, true, ["add", "save online", "cart"]],
  ["with the online cart stays when the save is refused", true, false, ["add", "save online"]],
])("the way to the cart %s", async (_, useOnlinecart, isSaved, expected) => {
  const steps: string[] = [];
  const step = async (name: string) => void steps.push(name);
  const item = stub<qem.cart.CompositionCartItem>({});
  const olderServices = {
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
