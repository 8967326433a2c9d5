import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, findAll, render, settle } from "../../testing/driver";
import { ButtonToggleComponent } from "./ButtonToggleComponent";
import { ButtonToggleGroupComponent } from "./ButtonToggleGroupComponent";

@Component({
  imports: [ButtonToggleComponent, ButtonToggleGroupComponent],
  template: `
    <ui-button-toggle-group [selectedValue]="ofGroup" [disabled]="isOff" (selectedValueChange)="reports.push($event)">
      @for (side of ["left", "center", "right"]; track side) {
        <ui-button-toggle [id]="side" [selected]="side === ofToggle" [value]="side" />
      }
    </ui-button-toggle-group>
  `,
})
class Screen {
  ofGroup: string | null = null;
  ofToggle = "center";
  isOff = false;
  readonly reports: (string | null)[] = [];
}

const selected = () => findAll("[aria-checked=true]").map(({ id }) => id);

it("reports once what the user or a binding selects, and has one at most", async () => {
  const { screen, set } = render(Screen);
  const takeReports = () => screen.reports.splice(0);
  expect([selected(), takeReports()]).toEqual([["center"], ["center"]]);
  set({ ofToggle: "right" });
  expect([selected(), takeReports()]).toEqual([["right"], ["right"]]);
  set({ ofGroup: "left" });
  expect([selected(), takeReports()]).toEqual([["left"], ["left"]]);

  await click(find("#left"));
  await click(find("#right"));
  await userEvent.keyboard("{ArrowLeft}");
  await settle();
  expect([selected(), takeReports()]).toEqual([["center"], ["right", "center"]]);

  set({ ofGroup: "right", isOff: true });
  expect([selected(), takeReports()]).toEqual([["right"], []]);
});
