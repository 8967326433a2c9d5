import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { addText, createSheet, useTestFont } from "@/composer/testing/designs";
import { find } from "@/vrx-ui/testing/driver";
import { renderWidgets } from "../../shared/testing/widgets";
import { TextEditorEditText } from "./TextEditorEditText";

@Component({
  imports: [TextEditorEditText],
  template: `<text-editor-edit-text [textElement]="element" />`,
})
class Screen {
  /** As it comes with a layout. */
  readonly element = addText(createSheet(), [100, 50, 80, 20], "\n");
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
