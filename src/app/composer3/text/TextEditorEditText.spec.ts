import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { addText, createBook, useTestFont } from "@/composer/testing/designs";
import { find } from "@/vrx-ui/testing/driver";
import { renderWidgets } from "../../shared/testing/widgets";
import { TextEditorEditText } from "./TextEditorEditText";

@Component({
  imports: [TextEditorEditText],
  template: `<text-editor-edit-text [textElement]="element" />`,
})
class Screen {
  /** As it comes with a layout. */
  readonly element = addText(createBook().getCoverPage()!, [300, 50, 80, 20], "\n");
}

it("a layout's empty text is begun on its first line", async () => {
  await useTestFont();
  const { screen } = renderWidgets(Screen);
  const field = find<HTMLTextAreaElement>("textarea");
  await expect.poll(() => document.activeElement).toBe(field);
  field.value += "Été";
  field.dispatchEvent(new Event("input"));
  await expect.poll(() => screen.element.getText()).toBe("Été");
});

it.each([
  ["Eté", "Été 2026"],
  ["É", "É"],
])("the title Eté, corrected to Été 2026, turns %s on the spine into %s", async (before, after) => {
  await useTestFont();
  const { element } = renderWidgets(Screen).screen;
  const spine = element.getComposition().addSpineText();
  await Promise.all([element.setText("Eté"), spine.setText(before)]);
  const field = find<HTMLTextAreaElement>("textarea");
  for (const typed of ["", "É", "Été\n2026"]) {
    field.value = typed;
    field.dispatchEvent(new Event("input"));
    await expect.poll(() => element.getText()).toBe(typed);
  }
  expect(spine.getText()).toBe(after);
});
