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

export const simpleProductsTemplate = `
  ${orderTemplate}

  <composer3-editor-ui #editorUi [forceMainNavigation]="true">
    ${topBar()}

    <div class="editorUi-desktopControlsMain">
      ${tool("tenzo/camera", "app.tenzo.addPictures.button", `[showArrow]="false" (onSelect)="addPictureElementsToTargetPage()"`)}
      ${pageTools}
      ${elementTools}
      ${options}
    </div>

    <div class="editorUi-mainContent">
      ${canvas}
    </div>

    ${floatingControls}

    <div class="editorUi-mobileToolbar">
      ${mobileTool("tenzo/camera", "app.tenzo.addPictures.button", `(uiTap)="addPictureElementsToTargetPage()"`)}
      ${mobilePageTools}
      ${mobileElementTools}
      ${mobileOptions}
    </div>

    ${orderBarAndPanels()}
  </composer3-editor-ui>
`;
