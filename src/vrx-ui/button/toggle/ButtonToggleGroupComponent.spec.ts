import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, findAll, render, settle } from "../../testing/driver";
import { ButtonToggleComponent } from "./ButtonToggleComponent";
import { ButtonToggleGroupComponent } from "./ButtonToggleGroupComponent";

@Component({
  imports: [ButtonToggleComponent, ButtonToggleGroupComponent],
  template: `
    <ui-button-toggle-group [selectedValue]="ofGroup" (selectedValueChange)="reports.push($event)">
      @for (side of ["left", "center", "right"]; track side) {
        <ui-button-toggle [id]="side" [selected]="side === ofToggle" [value]="side" />
      }
    </ui-button-toggle-group>
  `,
})
class Screen {
  ofGroup = "center";
  ofToggle = "";
  readonly reports: string[] = [];
}

const selected = () => findAll("[aria-checked=true]").map(({ id }) => id);

it("shows what bindings select, and reports only what the user selects", async () => {
  const { screen, set } = render(Screen);
  expect(selected()).toEqual(["center"]);
  set({ ofToggle: "right" });
  expect(selected()).toEqual(["right"]);
  set({ ofGroup: "left" });
  expect([selected(), screen.reports]).toEqual([["left"], []]);

  await click(find("#left"));
  await click(find("#right"));
  await userEvent.keyboard("{ArrowLeft}");
  await settle();
  expect([selected(), screen.reports]).toEqual([["center"], ["right", "center"]]);
});
