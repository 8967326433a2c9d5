import { Component } from "@angular/core";
import { provideNoopAnimations } from "@angular/platform-browser/animations";
import { expect, it } from "vitest";
import { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { click, find, findAll } from "@/vrx-ui/testing/driver";
import { renderWidgets } from "../../shared/testing/widgets";
import { useShop } from "../../testing/application";
import { AddMorePicturesButton } from "./AddMorePicturesButton";
import { DeleteIcon } from "./DeleteIcon";
import { ToggleOrientationButton } from "./ToggleOrientationButton";

useShop();

@Component({
  imports: [AddMorePicturesButton, DeleteIcon, ToggleOrientationButton],
  template: `
    <add-more-pictures-button label="More" [disabled]="full" (onAddPictureElements)="heard.push('add')" />
    <div style="position: relative; width: 200px; height: 120px" (pointerdown)="heard.push('tile')">
      <delete-icon (onDelete)="heard.push('delete')" />
    </div>
    <toggle-orientation-button [show]="true" [cartItem]="item" />
  `,
})
class Screen {
  readonly heard: string[] = [];
  full = false;
  item: CompositionCartItem | null = null;
}

const show = () => renderWidgets(Screen, { providers: [provideNoopAnimations()] });

const newItem = (productId: number) =>
  new CompositionCartItem(
    0,
    qem.portfolio.portfolio.getProductWithFallbackToGroupIdAndOptions(productId, null, {}),
  );

it("a tap is reported once, by a label also when its button is disabled, and never to the tile below", async () => {
  const { screen, set } = show();
  await click(find("label"));
  set({ full: true });
  await click(find("add-more-pictures-button button"));
  await click(find("label"));
  await click(find("delete-icon"));
  await expect.poll(() => screen.heard).toEqual(["add", "add", "delete"]);
});

it("the orientation switch shows for a canvas only, and a double tap turns it once", async () => {
  const { set } = show();
  set({ item: newItem(1005) });
  expect(findAll("segment-button")).toEqual([]);
  const canvas = newItem(1001);
  await canvas.getProject();
  set({ item: canvas });
  find("segment-button").click();
  find("segment-button").click();
  await canvas.convertProject();
  expect(canvas.getOptions()["orientation"]).toBe("portrait");
});
