// The markup of the controls that both forms of the bar have. It is compiled in the scope of the navigation data.

export const message = (key: string) => `{{ ::'${key}' | message }}`;

interface ToolOptions {
  /** What follows "app.editor." in its keys, where that is not the action's name. */
  readonly name?: string;
  /** The caption's key; null for an icon alone. */
  readonly label?: string | null;
  readonly tooltip?: string;
  readonly attributes?: string;
}

function button(icon: string, options: ToolOptions): string {
  const { name = icon, attributes = "" } = options;
  const { label = `app.editor.${name}`, tooltip = `app.editor.${name}.tooltip` } = options;
  return `
    <button type="button" class="tool ${icon}" title="${message(tooltip)}" ${attributes}
      ${label ? `><span>${message(label)}</span>` : `aria-label="${message(tooltip)}">`}</button>`;
}

/** A button for one of the editor's actions. */
export function tool(action: string, options: ToolOptions = {}): string {
  const binding = `button-action="${action}" action-provider="actionProvider"`;
  return button(action, { ...options, attributes: `${binding} ${options.attributes ?? ""}` });
}

export const icon = (action: string, name = action) => tool(action, { name, label: null });

export const separator = (attributes = "") =>
  `<span class="toolbar-separator" ${attributes}></span>`;

export const menu = (type: string, key: string, content: string, attributes = "") => `
  <toolbar-menu type="${type}" key="${key}" title="${message(`app.editor.${type}.tooltip`)}"
    ${attributes}>${content}</toolbar-menu>`;

export const IF_STORAGE = 'ng-if="::!projectStorageDisabled"';
export const IF_CUSTOM_LAYOUTS = 'ng-if="isCustomLayoutAllowed"';

/** For deleting: a second click would also take the names that a photo leaves behind. */
export const ONE_CLICK = "data-single-click";

export const undoAndRedo = icon("undo") + icon("redo");

export const projectButtons = `
  ${button("loadProject", { attributes: `load-project ${IF_STORAGE}` })}
  <toolbar-button-save-project key="app.editor.saveProject" ${IF_STORAGE}></toolbar-button-save-project>
  <toolbar-button-save-project key="app.editor.saveProjectAs" save-as="true" ${IF_STORAGE}>
  </toolbar-button-save-project>`;

export const options = tool("changeOptions", { name: "options" });
export const pictureEditor = tool("editPicture", { name: "pictureEditor" });

export const layerButtons =
  tool("bringElementsToFront", { name: "toFront" }) +
  tool("sendElementsToBack", { name: "toBack" });

export const pageButtons = [
  tool("insertView"),
  tool("clearPage"),
  tool("deleteView"),
  tool("movePages", { attributes: 'on-trigger="openViewSorter"' }),
].join("");

export const pageCountEntry = button("pagecount", {
  attributes: 'ng-if="hasPageCount" ng-click="openPageCountPopup()"',
});

export const snappingMenu = (attributes = "") =>
  menu(
    "snapping",
    "app.editor.snapping",
    "<toolbar-menu-snapping></toolbar-menu-snapping>",
    `close-on-click="false" ${attributes}`,
  );

export const frameMenu = (attributes = "") =>
  menu(
    "frame",
    "app.toolbar.group.frame",
    tool("spreadOutDecoEffect") + tool("removeDecoEffects"),
    attributes,
  );

export const backgroundMenu = (attributes = "") =>
  menu(
    "background",
    "app.toolbar.group.background",
    [
      tool("useAsPageBackground", { name: "pageBackground" }),
      tool("useAsViewBackground", { name: "viewBackground" }),
      tool("useAsProductBackground", { name: "productBackground" }),
      tool("clearBackground"),
      tool("applyBackgroundToAllPages"),
      tool("unsetBackgroundAction", { name: "unsetBackground" }),
    ].join(""),
    attributes,
  );
