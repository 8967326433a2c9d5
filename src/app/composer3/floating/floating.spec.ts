import { Component, viewChild } from "@angular/core";
import { expect, it } from "vitest";
import { ComposerComponent } from "@/composer/screen/ComposerComponent";
import { Direction } from "@/zirca/math/Direction";
import { renderWidgets } from "../../shared/testing/widgets";
import { ComposerBlindSpotDirective } from "./ComposerBlindSpotDirective";
import { EditorUiFloatingElementDirective } from "./EditorUiFloatingElementDirective";

@Component({
  imports: [ComposerBlindSpotDirective, ComposerComponent, EditorUiFloatingElementDirective],
  template: `
    <div style="position: relative; width: 300px; height: 200px; margin: 17px">
      <composer #canvas style="position: absolute; inset: 0" />
      @if (place) {
        <div
          style="width: 40px; height: 30px"
          [editorUiFloatingElement]="place"
          [editorUiFloatingIncreasedGap]="isLifted"
          [composerBlindSpot]="place"
          [composer]="canvas"
        ></div>
      }
    </div>
  `,
})
class Screen {
  readonly composer = viewChild.required(ComposerComponent);
  place = "";
  isLifted = false;
}

it.each([
  ["south_east", false, [Direction.SOUTH_EAST, 24, 12]],
  ["SOUTH_WEST", true, [Direction.SOUTH_WEST, 12, 56]],
  ["north", true, [Direction.NORTH, 0, 9]],
])(
  "the editor knows what a control at %s covers, for as long as it is there",
  async (place, isLifted, expected) => {
    const { screen, set } = renderWidgets(Screen);
    const spots = () =>
      screen
        .composer()
        .getEditor()
        .getBlindSpots()
        .map((spot) => [spot.getAnchor(), spot.getGap().getX(), spot.getGap().getY()]);
    set({ place, isLifted });
    await expect.poll(spots).toEqual([expected]);
    set({ place: "" });
    expect(spots()).toEqual([]);
  },
);
