import {
  canvas,
  elementTools,
  floatingControls,
  mobileElementTools,
  mobileOptions,
  mobilePageTools,
  mobileTool,
  options,
  orderBarAndPanels,
  orderTemplate,
  pageTools,
  tool,
  topBar,
} from "../composer3/subTemplates/editorChrome";

/**
 * The panel name lands in single quotes inside a double-quoted attribute, so it must contain
 * neither kind of quote. "croppingEditor" gives openUiPanel('croppingEditor', true), and the tool
 * stays disabled until a picture is selected.
 */
function pictureTool(icon: string, labelKey: string, panel: string): string {
  return mobileTool(
    icon,
    labelKey,
    `[disabled]="!selectedPicture" (uiTap)="openUiPanel('${panel}', true)"`,
  );
}

/**
 * The two conditions are separate on purpose of the getter behind them: a product with layouts but
 * no collage mode gets the page tools without the element tools. In collage mode both appear. The
 * pinch overlay needs a selected picture, a touch device and no preview.
 */
export const zoduRazerTemplate = `
  ${orderTemplate}

  <composer3-editor-ui
    #editorUi
    [forceMainNavigation]="true"
    [mainContentBackgroundImageUrl]="mainContentBackgroundImageUrl"
  >
    ${topBar()}

    <div class="editorUi-desktopControlsMain">
      @if (takesSeveralPictures) {
        ${tool("tenzo/camera", "app.tenzo.addPictures.button", `[showArrow]="false" (onSelect)="choosePictures()"`)}
        ${pageTools}
      } @else {
        ${tool("tenzo/camera", "app.zoduRazer.choosePicture", `[showArrow]="false" (onSelect)="choosePictures()"`)}
        ${tool("button/photo_editor", "app.tenzo.pictureEditors.desktop.title", `[disabled]="!selectedPicture" (onSelect)="openPictureControls()"`)}
      }
      @if (isCollage) {
        ${elementTools}
      }
      ${options}
    </div>

    <div class="editorUi-mainContent">
      ${canvas}
      @if (selectedPicture && !composerPreviewMode && (editorUi.isTouchDevice$ | async)) {
        <pinch-overlay [userHasPinched]="userHasPinched()" />
      }
    </div>

    ${floatingControls}

    <div class="editorUi-mobileToolbar">
      @if (takesSeveralPictures) {
        ${mobileTool("tenzo/camera", "app.tenzo.addPictures.button", `(uiTap)="choosePictures()"`)}
        ${mobilePageTools}
      } @else {
        ${mobileTool("tenzo/camera", "app.zoduRazer.choosePicture", `(uiTap)="choosePictures()"`)}
        ${pictureTool("cropRotate", "app.composition.cropZoom.button", "croppingEditor")}
        ${pictureTool("button/photo_editor", "app.composition.photoEffects.button", "imageFilters")}
        ${pictureTool("button/color_brightness", "app.composition.colorCorrection.button", "adjustmentFilters")}
      }
      @if (isCollage) {
        ${mobileElementTools}
      }
      ${mobileOptions}
    </div>

    ${orderBarAndPanels()}
  </composer3-editor-ui>
`;
