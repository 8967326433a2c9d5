import * as controls from "./controls";
import { icon, menu, separator, tool } from "./controls";

const DROP_DOWN = 'drop-down-class="toolbar-menu"';

const storageMenu = menu(
  "projectStorage",
  "app.editor.projectStorage",
  controls.projectButtons,
  `${DROP_DOWN} ${controls.IF_STORAGE}`,
);

const layoutMenu = menu(
  "layout",
  "app.toolbar.layout",
  [
    tool("addEmptyPicture"),
    tool("flipLayoutHorizontal", {
      name: "flipLayoutHorizontally",
      label: "app.editor.flipLayoutHorizontally.tooltip",
    }),
    tool("flipLayoutVertical", { name: "flipLayoutVertically" }),
    tool("saveLayout", {
      tooltip: "app.editor.saveLayout",
      attributes: controls.IF_CUSTOM_LAYOUTS,
    }),
  ].join(""),
  DROP_DOWN,
);

const pageMenu = menu(
  "page",
  "app.toolbar.page",
  controls.pageButtons + controls.pageCountEntry,
  DROP_DOWN,
);

/** The bar of phones and tablets: undo and redo stay in place, and all else scrolls beside them. */
export function touchRows(hasPages: boolean): string {
  const items = [
    icon("cut") + icon("copy") + icon("paste"),
    tool("selectAll"),
    tool("deleteElements", { label: null, attributes: controls.ONE_CLICK }),
    icon("addText"),
    controls.pictureEditor,
    controls.layerButtons,
    controls.frameMenu(DROP_DOWN),
    layoutMenu,
    controls.backgroundMenu(DROP_DOWN),
    ...(hasPages ? [pageMenu] : []),
    controls.snappingMenu(DROP_DOWN),
    controls.options,
  ];
  return `
    <large-toolbar>${controls.undoAndRedo}</large-toolbar>
    <large-toolbar>
      ${separator(controls.IF_STORAGE)}${storageMenu}
      ${items.map((item) => separator() + item).join("")}
    </large-toolbar>`;
}
