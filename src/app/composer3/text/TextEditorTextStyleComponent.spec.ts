import { Component } from "@angular/core";
import { expect, it, vi } from "vitest";
import { addText, createSheet, useTestFont } from "@/composer/testing/designs";
import { click, find, findAll } from "@/vrx-ui/testing/driver";
import { FontFamily } from "@/zirca/font/FontFamily";
import { FontFile } from "@/zirca/font/FontFile";
import { FontStyle } from "@/zirca/font/FontStyle";
import { URI } from "@/zirca/URI";
import { renderWidgets } from "../../shared/testing/widgets";
import { FontsService } from "../core/FontsService";
import { TextEditorTextStyleComponent } from "./TextEditorTextStyleComponent";
import { TextElementService } from "./TextElementService";

@Component({
  imports: [TextEditorTextStyleComponent],
  template: `<text-editor-text-style [textElement]="element" [autoCommit]="true" />`,
})
class Screen {
  readonly element = addText(createSheet(), [100, 50, 80, 20]);
}

it("a font that can't be loaded is taken back, and new texts do without it", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const file = new FontFile(URI.fromString("data:,"), FontStyle.REGULAR);
  const fontFamilies = [(await useTestFont()).getFamily(), new FontFamily("Lost", [file])];
  const fonts: Partial<FontsService> = {
    fontFamilies,
    getFontFamily: (name) => fontFamilies.find((family) => family.getName() === name) ?? null,
    getStyles: (family) => family.getStyles(),
    getLingoStyleName: (style) => style.getName(),
  };
  const { screen, fixture } = renderWidgets(Screen, {
    providers: [{ provide: FontsService, useValue: fonts }],
  });
  const list = find("[role=combobox]");
  await click(list);
  await click(findAll("[role=option]").find((option) => option.textContent.includes("Lost"))!);
  await expect.poll(() => document.body.textContent).toContain("pas disponible");
  await expect.poll(() => list.textContent).toContain("Design");

  const texts = fixture.debugElement.injector.get(TextElementService);
  await texts.setAlignment(screen.element, "right");
  const next = addText(screen.element.getPage(), [100, 20, 80, 20]);
  await texts.initLastUsedValues(next);
  expect(next.getDocument()?.getAlignment()).toBe("right");
});
