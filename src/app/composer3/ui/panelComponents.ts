import type { PanelEnd } from "../../shared/panels/AbstractPanel";

export const PanelComponentIdentifier = {
  PICTURE_OPERATIONS: "pictureOperations",
  PICTURE_EDITORS_DESKTOP: "pictureEditorsDesktop",
  IMAGE_FILTERS: "imageFilters",
  ADJUSTMENT_FILTERS: "adjustmentFilters",
  CROPPING_EDITOR: "croppingEditor",
  LAYOUT_SWITCHER: "layoutSwitcher",
  TEXT_EDITOR_DESKTOP: "textEditorDesktop",
  TEXT_EDITOR_EDIT_TEXT: "textEditorEditText",
  TEXT_EDITOR_TEXT_STYLE: "textEditorTextStyle",
  TEXT_EDITOR_TEXT_COLOR: "textEditorTextColor",
  PAGE_BACKGROUND_SELECTOR: "pageBackgroundSelector",
  OPTIONS_SELECTOR: "optionsSelector",
  STICKERS_MENU: "stickersMenu",
  PHOTOS_MANAGER: "photosManager",
  FRAMES_MENU: "framesMenu",
  PICTURE_MANAGER: "pictureManager",
} as const;
export type PanelComponentIdentifier =
  (typeof PanelComponentIdentifier)[keyof typeof PanelComponentIdentifier];

interface PanelFlags {
  readonly preventInPortrait?: boolean;
  readonly preventInSmallLandscape?: boolean;
  readonly preventInDesktop?: boolean;
  /** While it is the active panel, only force opens another. */
  readonly preventOpeningPanels?: boolean;
  readonly stayOpenWhenSwitchingViews?: boolean;
  /** Outside the desktop layout it fills the screen, below a bar to confirm or cancel. */
  readonly mobileFullScreenOverlay?: boolean;
  /** Outside the desktop layout it fills the screen, and closing it confirms. */
  readonly mobileTitledFullScreenOverlay?: boolean;
  /** Its changes count at once: there is nothing to confirm or cancel. */
  readonly noUserConfirmation?: boolean;
}

export interface PanelComponentDescriptor extends PanelFlags {
  readonly identifier: PanelComponentIdentifier;
  readonly panelTitle: string;
}

/** Whether what was done in a phone's panel counts when that ends. Being led away from it isn't cancelling. */
export function keepsWork(panel: PanelComponentDescriptor | null, by: PanelEnd): boolean {
  if (by === "accept" || by === "leave" || by === "quit") return true;
  if (panel?.mobileTitledFullScreenOverlay) return true;
  // A text that isn't wanted is quickly undone, but one that is lost must be written again.
  return panel?.identifier === "textEditorEditText" && by !== "cancel";
}

function panel(
  identifier: PanelComponentIdentifier,
  titleKey: string,
  flags: PanelFlags = {},
): PanelComponentDescriptor {
  return {
    identifier,
    // The script may be loaded before the texts are.
    get panelTitle() {
      return nuvel.message(titleKey);
    },
    ...flags,
  };
}

const desktopOnly = { preventInPortrait: true, preventInSmallLandscape: true };
const mobileOnly = { preventInDesktop: true };
const lasting = { preventOpeningPanels: true, stayOpenWhenSwitchingViews: true };

export const panelComponents: readonly PanelComponentDescriptor[] = [
  panel("pictureOperations", "app.pictureOperations.title", desktopOnly),
  panel("imageFilters", "app.composition.photoEffects.title"),
  panel("adjustmentFilters", "app.composition.colorCorrection.title"),
  panel("croppingEditor", "app.composition.cropZoom.title"),
  panel("layoutSwitcher", "app.layoutSwitcher.title", lasting),
  panel("textEditorDesktop", "app.textEditor.title", desktopOnly),
  panel("textEditorEditText", "app.textEditor.editText.button", {
    ...mobileOnly,
    mobileFullScreenOverlay: true,
  }),
  panel("textEditorTextStyle", "app.textEditor.textStyle.button", mobileOnly),
  panel("textEditorTextColor", "app.textEditor.textColor.title", mobileOnly),
  panel("pageBackgroundSelector", "app.tenzo.chooseBackground.button.title"),
  panel("optionsSelector", "app.composition.options.button", {
    mobileTitledFullScreenOverlay: true,
    preventOpeningPanels: true,
  }),
  panel("pictureEditorsDesktop", "app.tenzo.pictureEditors.desktop.title", desktopOnly),
  panel("stickersMenu", "app.tenzo.stickers.menu.title", { noUserConfirmation: true }),
  panel("photosManager", "app.tenzo.wizard.pictureManager.title", {
    stayOpenWhenSwitchingViews: true,
    noUserConfirmation: true,
  }),
  panel("framesMenu", "app.tenzo.frames.menu.title", lasting),
  panel("pictureManager", "app.tenzo.pictureManager.title", lasting),
];
