// Every action stands in the bar or, when that is too narrow, in the "more" menu. Angular's compiler joins the
// pieces at build time, so each function is a single `return`.

type Place = "bar" | "menu";

/** The bar shows the tooltip, the menu the label. */
function action(
  place: Place,
  icon: string,
  labelKey: string,
  bindings: string,
  tooltipKey = `${labelKey}.tooltip`,
): string {
  return place === "bar"
    ? barButton(icon, tooltipKey, bindings)
    : menuItem(icon, labelKey, bindings);
}

function barButton(icon: string, tooltipKey: string, bindings: string): string {
  return `
    <button
      type="button"
      uiToolbarButton
      [imageUrl]="'images/${icon}' | assetUrl"
      [instantTooltip]="'${tooltipKey}' | message"
      ${bindings}
    ></button>
  `;
}

function menuItem(icon: string, labelKey: string, bindings: string): string {
  return `
    <button uiSheetMenuItem [imageUrl]="'images/${icon}' | assetUrl" ${bindings}>{{ "${labelKey}" | message }}</button>
  `;
}

/** One whose label is its tooltip too. */
function plainAction(place: Place, icon: string, labelKey: string, bindings: string): string {
  return action(place, icon, labelKey, bindings, labelKey);
}

/** The bindings of one of the editor's action directives. */
function by(directive: string): string {
  return `${directive} [composer]="composer"`;
}

function section(place: Place, key: string, actions: string, id = `${key}Buttons`): string {
  return place === "bar"
    ? `@if (isInBar("${key}")) { <div id="${id}" class="section" data-section="${key}">${actions}</div> }`
    : `@if (isInMenu("${key}")) { <div class="group">${actions}</div> }`;
}

function undoRedo(place: Place): string {
  return section(
    place,
    "undoRedo",
    action(place, "button/undo", "app.editor.undo", by("undoButton")) +
      action(place, "button/redo", "app.editor.redo", by("redoButton")),
  );
}

function cutAndPaste(place: Place): string {
  return section(
    place,
    "cutAndPaste",
    action(place, "button/cut", "app.editor.cut", by("cutElementButton")) +
      action(place, "button/copy", "app.editor.copy", by("copyElementButton")) +
      action(place, "button/paste", "app.editor.paste", by("pasteElementButton")),
  );
}

function remove(place: Place): string {
  return section(
    place,
    "delete",
    `
      @if (disableDelete) {
        ${action(place, "delete_outline", "app.editor.deleteElements", "disabled")}
      } @else {
        ${action(place, "delete_outline", "app.editor.deleteElements", by("removeElementButton"))}
      }
    `,
  );
}

function layer(place: Place): string {
  return section(
    place,
    "layer",
    `
      ${plainAction(place, "flip_to_front", "app.pictureLayoutOperations.toFront.button", by("bringElementToFrontButton"))}
      ${plainAction(place, "flip_to_back", "app.pictureLayoutOperations.toBack.button", by("sendElementToBackButton"))}
    `,
  );
}

function mirrors(place: Place, directive: string): string {
  return `
    ${plainAction(place, "flip", "app.tenzo.elementOperations.mirrorHorizontally.button", by(directive))}
    ${plainAction(place, "flop", "app.tenzo.elementOperations.mirrorVertically.button", `${by(directive)} orientation="vertical"`)}
  `;
}

function reorder(place: Place, event: string): string {
  return section(
    place,
    "reorderButtons",
    action(
      place,
      "editPages",
      "app.simpleBook.overview.listEdit",
      `(${event})="onShowEditMode.emit()"`,
    ),
    "reorderButtons",
  );
}

const mirrorsOfSelectionOrPage = `
  @if (hasSelection) {
    ${mirrors("bar", "mirrorElementButton")}
  } @else {
    ${mirrors("bar", "mirrorPageButton")}
  }
`;

export const navigationActionsTemplate = `
  @if (composer; as composer) {
    ${undoRedo("bar")}
    ${cutAndPaste("bar")}
    ${remove("bar")}
    ${layer("bar")}
    ${section("bar", "mirror", mirrorsOfSelectionOrPage)}
  }
  ${reorder("bar", "uiTap")}
  <div id="saveButtons" class="section">
    @if (!projectStorageDisabled) {
      ${barButton("button/save_more", "app.tenzo.saveMenu.tooltip", '[uiOverlayTriggerFor]="saveMenu"')}
    }
  </div>
  @if (!isMoreMenuEmpty()) {
    <div id="moreButtons" class="section">
      ${barButton("more_vert", "app.tenzo.moreMenu.tooltip", '[uiOverlayTriggerFor]="moreMenu"')}
    </div>
  }

  <ui-connected-sheet-menu #saveMenu>
    ${menuItem("button/save", "app.editor.saveProject", '(itemSelected)="onSave.emit()"')}
    ${menuItem("button/save_as", "app.editor.saveProjectAs", '(itemSelected)="onSaveAs.emit()"')}
    ${menuItem("button/load", "app.editor.loadProject", '(itemSelected)="onLoad.emit()"')}
  </ui-connected-sheet-menu>

  <ui-connected-sheet-menu #moreMenu [height]="480">
    @if (composer; as composer) {
      ${undoRedo("menu")}
      ${layer("menu")}
      ${section("menu", "mirror", mirrors("menu", "mirrorElementButton"))}
      ${cutAndPaste("menu")}
      ${remove("menu")}
      ${reorder("menu", "itemSelected")}
    }
  </ui-connected-sheet-menu>
`;
