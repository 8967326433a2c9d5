// The menus behind the edit handle of the selected element, outside the desktop layout.

function entry(icon: string, labelKey: string, action: string): string {
  return `
  <button uiSheetMenuItem [imageUrl]="'images/${icon}' | assetUrl" (itemSelected)="${action}">
    {{ "${labelKey}" | message }}
  </button>
`;
}

function sheet(reference: string, entries: string): string {
  return `
  <ui-bottom-sheet #${reference}><ui-sheet-menu>${entries}</ui-sheet-menu></ui-bottom-sheet>
`;
}

export const pictureControlsSheet = sheet(
  "pictureControlsSheet",
  `
    ${entry("button/change_image", "app.composition.changePhoto.button", "changePicture()")}
    @if (selectedPicture) {
      ${entry("button/photo_editor", "app.composition.photoEffects.button", "openUiPanel('imageFilters')")}
      ${entry("button/color_brightness", "app.composition.colorCorrection.button", "openUiPanel('adjustmentFilters')")}
      ${entry("cropRotate", "app.composition.cropZoom.button", "openUiPanel('croppingEditor')")}
      @if (framesEnabled) {
        ${entry("tenzo/frames_menu", "app.tenzo.frames.menu.title", "openUiPanel('framesMenu')")}
      }
    }
  `,
);

export const textControlsSheet = sheet(
  "textControlsSheet",
  `
    ${entry("edit", "app.textEditor.editText.button", "openUiPanel('textEditorEditText')")}
    ${entry("textStyle", "app.textEditor.textStyle.button", "openUiPanel('textEditorTextStyle')")}
    ${entry("backgroundColor", "app.textEditor.textColor.button", "openUiPanel('textEditorTextColor')")}
  `,
);

export const stickerControlsSheet = sheet(
  "stickerControlsSheet",
  entry("close", "app.tenzo.stickers.remove", "removeSelectedStickers()"),
);
