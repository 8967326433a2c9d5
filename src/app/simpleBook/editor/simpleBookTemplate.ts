import {
  bleedInfoButton,
  elementTools,
  hiddenHeading,
  indicators,
  mobileElementTools,
  mobileOptions,
  mobilePageTools,
  mobileTool,
  options,
  orderBarAndPanels,
  orderTemplate,
  pageTools,
  pictureEditHint,
  tool,
  topBar,
} from "../../composer3/subTemplates/editorChrome";

const actionBindings = `
  [showReorder]="true"
  [showCutAndPaste]="spreadTools"
  [showDelete]="spreadTools"
  [showLayer]="spreadTools"
  [showMirror]="spreadTools"
  (onShowEditMode)="setEditMode(true)"
`;

function turnButton(way: string, directive: string, icon: string): string {
  return `
    <button type="button" class="turn ${way}" ${directive} composerBlindSpot="north_west" [composer]="composer" [title]="'app.simpleBook.turn.${way}' | message">
      <ui-svg-icon [imageUrl]="'images/${icon}' | assetUrl" [size]="24" />
    </button>
  `;
}

/** Held upright, the page lies between the buttons, or above the open panel. */
const stage = `
  @let top = isMobilePanelOpen() ? 36 : 80;
  @let bottom = isMobilePanelOpen() ? 220 : 64;
  <div class="stage" [class.away]="overview" [class.portrait]="editorUi.isPortrait()" [inert]="overview">
    <composer
      [project]="isCanvasUsed() ? (project$ | async) : null"
      [printResolution]="(printResolution$ | async) ?? 0"
      [padding]="editorUi.isDesktop() ? 72 : editorUi.isPortrait() ? { top, right: 20, bottom, left: 20 } : 32"
    />
    @if (spreadTools) {
      ${pictureEditHint}
      <span
        class="pageCountInfo"
        composerBlindSpot="north_west"
        #labelSpot="composerBlindSpot"
        alignToView
        (moved)="labelSpot.queueUpdate()"
        [composer]="composer"
        [verticalAlign]="labelSide"
        [horizontalAlign]="pageCountInfo.horizontalAlign"
        [class.away]="pageCountInfo.hidden"
      >{{ pageCountInfo.label }}</span>
      @if (!editorUi.isPortrait()) {
        ${turnButton("back", "previousViewButton", "head_back_thin")}
        ${turnButton("forward", "nextViewButton", "forward_thin")}
      } @else if (!isMobilePanelOpen()) {
        ${turnButton("back", "previousPageButton", "head_back_thin")}
        ${turnButton("forward", "nextPageButton", "forward_thin")}
      }
      @if (!isMobilePanelOpen()) {
        <button type="button" class="overviewButton" composerBlindSpot="north_west" [composer]="composer" (click)="setShowOverviewMode(true)">
          <ui-svg-icon [imageUrl]="'images/bookOverview' | assetUrl" [size]="20" />
          {{ "app.simpleBook.overview.button" | message }}
        </button>
        @if (hasBleed) {
          <div class="corner" composerBlindSpot="south_east" [composer]="composer">
            ${bleedInfoButton}
          </div>
        }
      }
    }
  </div>
`;

/** The panels take the n-th "viewListItem" for the n-th page group, so a cover without a page is none. */
const spreads = `
  <div #viewList class="spreads" [class.viewList]="overview" [class.strip]="!overview" [inert]="_editMode">
    @for (view of views; track $index; let index = $index) {
      <button
        #spread
        type="button"
        class="spread"
        [class.viewListItem]="overview && view.getPages().length > 0"
        [style.width.px]="overview ? listItemWidth : null"
        [attr.aria-current]="index === previousViewIndex"
        (uiPointerDown)="viewDragHandler?.handlePress(index, $event)"
        (uiHold)="viewDragHandler?.handleHold(index, $event)"
        (click)="handleClickOnViewInOverviewMode(index, $event)"
      >
        <span class="sheet" [style.aspect-ratio]="view.getWidth() / view.getHeight()">
          @if (!isGridShown || rearrangeProcessing) {
            @defer (when index === 0; on viewport) {
              <view-preview
                [viewOrPage]="view"
                [renderSize]="previewSize"
                [cartItem]="cartItem"
                [showWarnings]="overview"
                [warningType]="hasOrderWarnings ? 'all' : 'onlyQuality'"
              />
            } @placeholder {
              <span style="flex: auto"></span>
            }
          }
        </span>
        <span class="unseen">{{ model?.getPageNameForView(index) }}</span>
        <span class="label" aria-hidden="true">{{ model?.getPageLabelForView(index) }}</span>
      </button>
    }
    @if (overview && views.length > 0) {
      <add-more-pages-button
        [cartItem]="cartItem"
        [style.width.px]="listItemWidth"
        [style.height.px]="listItemHeight"
        (onPagesAdded)="reportAddedPages($event)"
      />
    }
  </div>

  @if (isGridShown && model) {
    <rearrange-grid [model]="model" [itemWidth]="listItemWidth" [renderSize]="previewSize" [scrollTop]="overviewScrollTop" />
  } @else if (overview && !_editMode && !isMobilePanelOpen()) {
    <add-more-pictures-button
      class="corner inOverview"
      [size]="56"
      [tooltip]="'app.simpleBook.addPictures.button' | message"
      [disabled]="!canAddMorePictures"
      [disabledTooltip]="disabledTooltip"
      (onAddPictureElements)="addMorePictures()"
    />
  }
`;

const rearrangeBar = `
  @let history = model?.rearrangeTransactionManager;
  <rearrange-controls
    [open]="_editMode"
    [busy]="rearrangeProcessing"
    [title]="'app.simpleBook.overview.listEdit' | message"
    (onClose)="setEditMode(false)"
  >
    ${mobileTool("button/undo", "app.editor.undo.tooltip", `[inverted]="true" [disabled]="!history?.canUndo()" (uiTap)="history?.undo()"`)}
    ${mobileTool("button/redo", "app.editor.redo.tooltip", `[inverted]="true" [disabled]="!history?.canRedo()" (uiTap)="history?.redo()"`)}
  </rearrange-controls>
`;

const pictureManager = `
  @if (activeUIPanel?.identifier === "pictureManager") {
    <picture-manager (onAddPicture)="placePicture($event.picture, $event.position)" />
  }
`;

export const simpleBookTemplate = `
  ${orderTemplate}
  @let overview = isOverviewShown();
  @let spreadTools = areSpreadToolsShown();

  ${rearrangeBar}

  <composer3-editor-ui
    #editorUi
    [forceMainNavigation]="true"
    [navigationDisabled]="_editMode"
    [desktopControlsDisabled]="_editMode"
    [mobileToolbarDisabled]="_editMode"
    [orderPanelDisabled]="_editMode"
  >
    ${topBar(actionBindings)}

    <div class="editorUi-desktopControlsMain">
      ${tool("photos", "app.tenzo.pictureManager.title", `(onSelect)="openUiPanel('pictureManager', true)"`)}
      ${pageTools}
      @if (!spreadTools) {
        ${tool("editPages", "app.simpleBook.overview.listEdit", `[showArrow]="false" (onSelect)="setEditMode(true)"`)}
      } @else {
        ${tool("button/addpictures_plusicon", "app.simpleBook.addToPage.button", `[showArrow]="false" (onSelect)="addPictureElementsToTargetPage()"`)}
        ${elementTools}
      }
      ${options}
    </div>

    <div class="editorUi-mainContent" [class.withoutStrip]="editorUi.isSmallLandscape() || isMobilePanelOpen()">
      ${hiddenHeading}
      ${stage}
      ${spreads}
    </div>

    <!-- Beside the way back to the overview, a phone has no room for words. -->
    @let showLabel = overview || !editorUi.isSmallPortrait();
    @if (isCanvasUsed()) {
      ${indicators("_editMode", "null", "showLabel")}
    }

    <div class="editorUi-mobileToolbar">
      @if (spreadTools) {
        ${mobileTool("tenzo/camera", "app.simpleBook.addToPage.button", `(uiTap)="addPictureElementsToTargetPage()"`)}
      }
      ${mobilePageTools}
      @if (spreadTools) {
        ${mobileElementTools}
      }
      ${mobileOptions}
    </div>

    ${orderBarAndPanels(pictureManager)}
  </composer3-editor-ui>
`;
