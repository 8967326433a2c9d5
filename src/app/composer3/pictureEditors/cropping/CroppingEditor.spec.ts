import { Component, signal, ViewChild } from "@angular/core";
import { expect, it } from "vitest";
import { ComposerComponent } from "@/composer/screen/ComposerComponent";
import { addPicture, createPicture } from "@/composer/testing/designs";
import { createPlainBook, EditorDriver } from "@/composer/testing/EditorDriver";
import { find, mouse, type Place, placeIn } from "@/vrx-ui/testing/driver";
import { CssUtilsService } from "../../../services/platform/CssUtilsService";
import { renderWidgets } from "../../../shared/testing/widgets";
import { FakeLayout } from "../../testing/FakeLayout";
import { CroppingEditor } from "./CroppingEditor";

@Component({
  imports: [ComposerComponent, CroppingEditor],
  template: `
    <composer #composer style="height: 300px" [project]="project" />
    @if (isPanelOpen()) {
      <cropping-editor [composer]="composer" (onExecute)="composer.commit()" />
    }
  `,
})
class Screen {
  @ViewChild(ComposerComponent, { static: true }) composer!: ComposerComponent;
  readonly project = createPlainBook();
  readonly isPanelOpen = signal(true);
}

function openPanel() {
  const { screen } = renderWidgets(Screen, {
    providers: [{ provide: CssUtilsService, useValue: new FakeLayout("portrait") }],
  });
  const editor = screen.composer.getEditor();
  const { page } = new EditorDriver(editor).showSpread();
  const element = addPicture(page, [50, 50, 40, 60], createPicture(3000, 2000));
  editor.setSelectedElement(element);
  const ring = find('[id="mainCircle"]');
  const [top, right] = [placeIn(ring, 0.5, 0.01), placeIn(ring, 0.99, 0.502)];
  const drag = async (...places: Place[]) => {
    await mouse.press(top);
    for (const place of places) for (let move = 0; move < 6; move++) await mouse.move(place);
  };
  return { screen, editor, element, top, right, drag };
}

it("shows all of a photo that the ring turns to fit its frame, and turns it back without a trace", async () => {
  const { element, top, right, drag } = openPanel();
  const turn = async (...places: Place[]) => {
    await drag(...places);
    await mouse.release(places.at(-1)!);
  };
  await turn(right, [top[0] + 1, top[1]]);
  expect(element.getCropping().hasEffect()).toBe(false);
  await turn(right);
  const shown = element.getEffectiveCroppingInPixels();
  expect([shown.getWidth(), shown.getHeight()].map(Math.round)).toEqual([2000, 3000]);
});

it("shows all of a photo again that another drag of the ring turns back", async () => {
  const { element, top, right, drag } = openPanel();
  const getSize = () => element.getEffectiveCroppingInPixels().getSize();
  element.setSize(60, 40);
  await drag(right);
  await mouse.release(right);
  expect(getSize().getHeight()).toBeLessThan(1500);
  await drag([top[0] + 1, top[1]]);
  await mouse.release([top[0] + 1, top[1]]);
  expect(getSize().getHeight()).toBeCloseTo(2000);
});

it("leaves no half a turn behind when the panel closes while the ring is held", async () => {
  const { screen, editor, right, drag } = openPanel();
  const isCommitted = () => editor.getTransactionManager()?.isCommitted();
  screen.composer.commit();
  await drag(right);
  expect(isCommitted()).toBe(false);
  screen.isPanelOpen.set(false);
  await expect.poll(isCommitted).toBe(true);
  await mouse.release(right);
});
