import * as controls from "./controls";
import { icon, message, separator, tool } from "./controls";

/** Buttons over a caption that is greyed out with them. */
const group = (name: string, actions: readonly string[], buttons: string) => `
  <div class="toolbar-group">
    ${buttons}
    <toolbar-label [text-key]="::'app.toolbar.group.${name}'" [actions]="::['${actions.join("', '")}']"
      [action-provider]="actionProvider"></toolbar-label>
  </div>`;

const tab = (name: string, ...content: string[]) => `
  <toolbar-tab title-key="app.toolbar.${name}">
    ${group("undo", ["undo", "redo"], controls.undoAndRedo)}${separator()}${content.join("")}
  </toolbar-tab>`;

const startTab = tab(
  "start",
  tool("cut"),
  tool("copy"),
  tool("paste"),
  separator(),
  tool("selectAll"),
  tool("addText"),
  tool("toggleOrientation"),
  separator(),
  group("layers", ["bringElementsToFront", "sendElementsToBack"], controls.layerButtons),
);

const objectTab = tab(
  "object",
  tool("openCoordsDialog"),
  controls.snappingMenu(),
  separator(),
  controls.pictureEditor,
  tool("deleteElements", { attributes: controls.ONE_CLICK }),
  controls.frameMenu(),
);

const layoutTab = (hasPages: boolean) =>
  tab(
    "layout",
    tool("addEmptyPicture"),
    group(
      "flipLayout",
      ["flipLayoutHorizontal", "flipLayoutVertical"],
      icon("flipLayoutHorizontal", "flipLayoutHorizontally") +
        icon("flipLayoutVertical", "flipLayoutVertically"),
    ),
    tool("saveLayout", { attributes: controls.IF_CUSTOM_LAYOUTS }),
    controls.backgroundMenu(),
    hasPages ? pageCountAndExport : "",
  );

const pageCountAndExport = `
  <button-pagecount [editor]="actionProvider" [cart-item]="cartItem"
    title="${message("app.editor.pagecount.tooltip")}"></button-pagecount>
  ${tool("exportChainedLayout", { attributes: 'ng-if="::isLayoutExportAllowed"' })}`;

const viewTab = tab(
  "view",
  tool("setupEditablePicturePreview", { name: "zoomImage", attributes: "button-picture-preview" }),
  `<toolbar-button-product-preview key="app.editor.productPreview" cart-item="cartItem">
  </toolbar-button-product-preview>`,
);

const help = `
  <toolbar-tab-empty ng-if="::helpIconUrl">
    <button type="button" class="tool help" external-link="{{ helpIconUrl }}"
      title="${message("app.toolbar.help.tooltip")}">${message("app.toolbar.help")}</button>
  </toolbar-tab-empty>`;

/** The bar of desktops: tabs of buttons, which open on the second. */
export const ribbon = (hasPages: boolean) => `
  <toolbar-tabs start-index="1">
    ${tab("project", controls.projectButtons, controls.options)}
    ${startTab}
    ${objectTab}
    ${layoutTab(hasPages)}
    ${hasPages ? tab("page", controls.pageButtons) : ""}
    ${viewTab}
    ${help}
  </toolbar-tabs>`;
