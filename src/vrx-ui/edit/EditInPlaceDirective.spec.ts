import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, findAll, render } from "../testing/driver";
import { EditInPlaceDirective } from "./EditInPlaceDirective";

/** Takes no edit over, like a screen whose renaming fails. */
@Component({
  imports: [EditInPlaceDirective],
  template: `
    <h1
      uiEditInPlace="Été"
      [uiEditInPlaceValidator]="isValid"
      (uiEditInPlaceChange)="log.push('accept ' + $event)"
      (uiEditInPlaceInvalidValue)="log.push('refuse ' + $event)"
      (uiOnEditInPlaceCancel)="log.push('cancel ' + $event)"
    >Été</h1>
  `,
})
class Screen {
  readonly log: string[] = [];
  readonly isValid = (text: string) => !text.includes("/");
}

it.each([
  ["{Enter}{End}s{Enter}{Enter}{Enter}", ["accept Étés", "accept Été"]],
  ["{Enter}{End}/{Enter}{Escape}{Escape}", ["refuse Été/", "cancel Été"]],
])("answers %s", async (keys, expected) => {
  const { screen } = render(Screen);
  find("h1 span").focus();
  await userEvent.keyboard(keys);
  expect([screen.log, findAll("input")]).toEqual([expected, []]);
});

it("gives a rejected text up at the third press outside", async () => {
  const { screen } = render(Screen);
  await click(find("h1"));
  await userEvent.keyboard("{End}/");
  for (let press = 0; press < 3; press++) await click([5, 300]);
  expect(screen.log).toEqual(["refuse Été/", "refuse Été/", "cancel Été"]);
});
