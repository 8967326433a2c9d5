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

const overview = `
  <div #viewList class="overview" [class.away]="!isOverview">
    <ui-selection-list #list [(selectionActive)]="listSelectionActive">
      @for (view of views(); track view.getPages()[0].getId()) {
        <ui-selection-list-item
          [label]="'app.multiPageSimple.item' | message: $index + 1 : $count"
          [style.width.px]="listItemWidth()"
          (itemTap)="openView(view)"
        >
          <view-preview
            [style.aspect-ratio]="view.getWidth() / view.getHeight()"
            [viewOrPage]="view"
            [cartItem]="cartItem"
            [renderSize]="600"
          />
        </ui-selection-list-item>
      }
      @if (!itemLimitReached() && !listSelectionActive) {
        <div role="listitem" class="add" [style.width.px]="listItemWidth()" [style.height.px]="listItemHeight()">
          <button type="button" (click)="addMorePictures()">
            <ui-svg-icon [imageUrl]="'images/button/addpictures_plusicon' | assetUrl" [size]="32" />
            {{ "app.tenzo.addPictures.button" | message }}
            <small>{{ "app.multiPageSimple.overview.count" | message: views().length : viewCount }}</small>
          </button>
        </div>
      }
    </ui-selection-list>
  </div>
`;

const pager = `
  <nav class="pager">
    <button type="button" class="all" (click)="setShowOverviewMode(true)">
      <ui-svg-icon [imageUrl]="'images/editPages' | assetUrl" [size]="20" />
      {{ "app.multiPageSimple.overview.button" | message }}
    </button>
    <button
      type="button"
      [title]="'app.multiPageSimple.previous' | message"
      [disabled]="viewIndex <= 0"
      (click)="turnTo(viewIndex - 1)"
    >
      <ui-svg-icon [imageUrl]="'images/head_back_thin' | assetUrl" [size]="24" />
    </button>
    <span>{{ "app.multiPageSimple.item" | message: viewIndex + 1 : viewCount }}</span>
    <button
      type="button"
      [title]="'app.multiPageSimple.next' | message"
      [disabled]="viewIndex >= viewCount - 1"
      (click)="turnTo(viewIndex + 1)"
    >
      <ui-svg-icon [imageUrl]="'images/forward_thin' | assetUrl" [size]="24" />
    </button>
  </nav>
`;

const addPictures = `[disabled]="itemLimitReached()"`;

export const simpleMultiPageTemplate = `
  ${orderTemplate}
  @let isOverview = showOverview$ | async;

  <composer3-editor-ui #editorUi [forceMainNavigation]="true" [class.hasPager]="!isOverview && !composerPreviewMode && !isMobilePanelOpen()" [class.isOverview]="isOverview">
    ${topBar()}

    <div class="editorUi-desktopControlsMain">
      ${tool("tenzo/camera", "app.tenzo.addPictures.button", `${addPictures} [showArrow]="false" (onSelect)="addMorePictures()"`)}
      ${pageTools}
      @if (!isOverview) {
        ${elementTools}
      }
      ${options}
    </div>

    <div class="editorUi-mainContent">
      <div class="stage">${canvas}</div>
      ${overview}
      ${pager}
    </div>

    ${floatingControls}

    <div class="editorUi-mobileToolbar">
      ${mobileTool("tenzo/camera", "app.tenzo.addPictures.button", `${addPictures} (uiTap)="addMorePictures()"`)}
      ${mobilePageTools}
      @if (!isOverview) {
        ${mobileElementTools}
      }
      ${mobileOptions}
    </div>

    ${orderBarAndPanels()}
  </composer3-editor-ui>

  <ui-selection-list-controls
    [forList]="list"
    [closeText]="'app.selectionList.close.text' | message"
    [selectAllText]="'app.multiPageSimple.overview.selectAll' | message"
    [selectionCountText]="'app.multiPageSimple.overview.selectionCount' | message: '{0}'"
  >
    <ui-modal-bar-button
      uiSelectionListAction
      [imageUrl]="'images/delete_outline' | assetUrl"
      [tooltip]="'app.multiPageSimple.overview.deleteAction' | message"
      [deselectAllOnExecution]="true"
      (onExecute)="deleteView($event)"
    />
  </ui-selection-list-controls>
`;

export const simpleMultiPageStyles = `
  .stage, .overview { position: absolute; inset: 0; }
  .isOverview composer, .isOverview [editorUiFloatingElement="south_east"] { visibility: hidden; }
  .overview { padding: var(--s12) var(--s2) var(--s6); overflow: hidden auto; }
  ui-selection-list { display: flex; flex-wrap: wrap; align-items: flex-start; }
  /* Two columns at least, also before their width is known. */
  ui-selection-list-item, .add { max-width: calc(50% - 2 * var(--s2)); margin: var(--s2); }
  /* Its shape holds also while a preview that was begun at another width is loading. */
  view-preview { height: auto !important; filter: drop-shadow(0 2px 4px rgb(36 48 44 / 20%)); cursor: pointer; }
  .add button {
    display: flex;
    flex-direction: column;
    align-items: center;
    justify-content: center;
    gap: var(--s2);
    width: 100%;
    height: 100%;
    padding: var(--s2);
    border: 1.5px dashed var(--ink-soft);
    border-radius: var(--r-s);
    font-weight: 500;
    text-align: center;
  }
  .add small { color: var(--ink-soft); font-size: var(--t14); font-weight: 400; }

  .pager { position: absolute; inset: auto 0 0; display: none; align-items: center; height: 48px; padding: 0 var(--s2); border-top: 1px solid var(--line); background: var(--paper); font-size: var(--t14); white-space: nowrap; }
  .pager button { display: flex; align-items: center; justify-content: center; gap: var(--s2); min-width: 44px; height: 44px; border-radius: var(--r-s); }
  .pager button:disabled { opacity: 0.3; }
  .pager .all { margin-right: auto; padding: 0 var(--s2); color: var(--accent); font-weight: 500; line-height: 1.25; white-space: normal; }
  @media (max-width: 340px) { .pager .all { font-size: 0; } }
  .hasPager .pager { display: flex; }
  .hasPager .stage { bottom: 48px; }
  .hasPager [editorUiFloatingElement="south_east"] { bottom: 60px; }
  @media (hover: hover) {
    :is(.add, .pager) button:enabled:hover { background: var(--accent-tint); }
  }
`;
