// Fragments of template that bind to the base editor's members. An editor puts them in front of its own:
// `template: loadAllSubTemplates() + ownTemplate`. Angular's compiler works that out at build time, and can do
// so only for constants and for functions of a single `return`.

import { pictureControlsSheet, stickerControlsSheet, textControlsSheet } from "./controlsSheets";
import { panelComponents } from "./panelComponents";
import { pictureEditors } from "./pictureEditors";
import { undoRedoButtons } from "./undoRedoButtons";

export const SubTemplate = {
  PictureControlsSheet: "pictureControlsSheet",
  TextControlsSheet: "textControlsSheet",
  StickerControlsSheet: "stickerControlsSheet",
  PictureEditors: "pictureEditors",
  PanelComponents: "panelComponents",
} as const;

const templates = {
  [SubTemplate.PictureControlsSheet]: pictureControlsSheet,
  [SubTemplate.TextControlsSheet]: textControlsSheet,
  [SubTemplate.StickerControlsSheet]: stickerControlsSheet,
  [SubTemplate.PictureEditors]: pictureEditors,
  [SubTemplate.PanelComponents]: panelComponents,
  // The compiler can't follow an import through the short form.
  undoRedoButtons: undoRedoButtons,
};

export function loadTemplate(name: keyof typeof templates): string {
  return templates[name];
}

export function loadAllSubTemplates(): string {
  return (
    loadTemplate(SubTemplate.PictureControlsSheet) +
    loadTemplate(SubTemplate.TextControlsSheet) +
    loadTemplate(SubTemplate.StickerControlsSheet) +
    loadTemplate(SubTemplate.PictureEditors) +
    loadTemplate(SubTemplate.PanelComponents)
  );
}
