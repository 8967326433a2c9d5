// The pieces from which the editors of sheets, cards and wall decor put their screens together. The frame must be
// named `editorUi`.

/** An entry of the sidebar. */
export function tool(icon: string, labelKey: string, bindings: string): string {
  return `
    <panel-button [size]="24" [imageUrl]="'images/${icon}' | assetUrl" [tooltip]="'${labelKey}' | message" ${bindings}>
      {{ "${labelKey}" | message }}
    </panel-button>
  `;
}

/** A button of the phone's toolbar. Below it stands the short form of its label. */
export function mobileTool(icon: string, labelKey: string, bindings: string): string {
  return `
    <toolbar-button
      [circleStyle]="false"
      [imageUrl]="'images/${icon}' | assetUrl"
      [tooltip]="'${labelKey}' | message"
      [word]="'${labelKey}.short' | message"
      ${bindings}
    />
  `;
}

const addText = `addText [composer]="composer" (onTextElementAdded)="editNewText()"`;

/** Stands before the frame, for the bars that show it. The price is read out here: a panel may cover them while it changes. */
export const orderTemplate = `
  @let cartItem = cartItem$ | async;
  <p class="unseen" role="status">
    @if (isPriceShown && cartItem?.getPrice(); as price) {
      {{ price | formatPrice }}
    }
  </p>

  <ng-template #order>
    <order-button
      [cartItem]="cartItem"
      [isInCart]="!!cartItem?.getId()"
      [disabled]="!isSeen || addToCartStarted"
      (onValidProjectClicked)="onStartOrder$.next()"
    />
  </ng-template>
`;

export function topBar(actionBindings = ""): string {
  return `
    <primary-logo class="editorUi-main-navigation-left" />

    <div class="editorUi-main-navigation-main">
      @if (editorUi.isDesktop()) {
        <product-and-project-title [cartItem]="cartItem" />
      }
      <navigation-actions
        [composer]="composer"
        ${actionBindings}
        (onSave)="services.composer3Service.saveProject()"
        (onSaveAs)="services.composer3Service.saveProjectAs()"
        (onLoad)="services.composer3Service.loadProject()"
      />
    </div>

    @if (editorUi.isLandscape()) {
      <div class="editorUi-main-navigation-right"><ng-container [ngTemplateOutlet]="order" /></div>
    }
  `;
}

/** What changes whole pages, for the sidebar. */
export const pageTools = `
  @if (pageHasLayouts) {
    ${tool("tenzo/layouts", "app.layoutSwitcher.title", `(onSelect)="openUiPanel('layoutSwitcher', true)"`)}
  }
  ${tool("backgroundColor", "app.tenzo.chooseBackground.button.title", `(onSelect)="openUiPanel('pageBackgroundSelector', true)"`)}
`;

export const elementTools = `
  ${tool("addText", "app.simpleProducts.addText", `[showArrow]="false" ${addText}`)}
  @if (stickersEnabled && canAddStickers) {
    ${tool("tenzo/stickers", "app.tenzo.stickers.menu.title", `(onSelect)="openUiPanel('stickersMenu', true)"`)}
  }
  @if (framesEnabled) {
    ${tool("tenzo/frames_menu", "app.tenzo.frames.menu.title", `(onSelect)="openUiPanel('framesMenu', true)"`)}
  }
`;

export const options = `
  @if (editorUi.isDesktop()) {
    <ng-container [ngTemplateOutlet]="optionsSelector" />
  }
`;

export const pictureEditHint = `
  @if (invitesPictureEdit) {
    <picture-edit-overlay />
  }
`;

/** The heading at which screen readers begin. On desktops the top bar shows one. */
export const hiddenHeading = `
  @if (!editorUi.isDesktop()) {
    <h1>{{ cartItem?.getProductName() }}</h1>
  }
`;

/** Held upright, the page lies above the floating controls, or above the open panel. */
export const canvas = `
  ${hiddenHeading}
  @let bottom = !editorUi.isPortrait() ? 20 : isMobilePanelOpen() ? 150 : 64;
  <composer
    [project]="project$ | async"
    [printResolution]="(printResolution$ | async) ?? 0"
    [padding]="editorUi.isDesktop() ? 64 : { top: 20, right: 20, bottom, left: 20 }"
  />
  ${pictureEditHint}
  @if (invitesFirstPicture) {
    <p class="firstPictureHint">{{ "app.tenzo.firstPicture.hint" | message }}</p>
  }
`;

export const bleedInfoButton = `
  <button
    type="button"
    class="bleedInfoButton"
    [class]="bleedInfoButtonClass"
    [title]="'app.editor.bleedInfo.description.title' | message"
    (click)="showBleedInfoDialog()"
  >
    <svg-icon path="images/button/info" />
  </button>
`;

/** The corner of every editor where indicators stand. The arguments are expressions of its template. */
export function indicators(isAway: string, view = "null", showLabel = "true"): string {
  return `
    <div editorUiFloatingElement="north_west" composerBlindSpot="north_west" [composer]="composer" [class.away]="${isAway}">
      <print-quality-indicator [cartItem]="cartItem" [view]="${view}" [showLabel]="${showLabel}" />
      @if (hasOrderWarnings) {
        <order-warning-indicator [cartItem]="cartItem" [checks]="orderWarningChecks" [showLabel]="${showLabel}" />
      }
    </div>
  `;
}

export const floatingControls = `
  ${indicators("composerPreviewMode", "composerEditor?.getView()")}

  <div editorUiFloatingElement="south_east" composerBlindSpot="south_east" [composer]="composer" [class.away]="isMobilePanelOpen()">
    @if (hasBleed && !composerPreviewMode) {
      ${bleedInfoButton}
    }
    <composer-view-models [composer]="composer" (select)="onComposerViewModelChanged($event)" />
  </div>
`;

export const mobilePageTools = `
  @if (pageHasLayouts) {
    ${mobileTool("tenzo/layouts", "app.layoutSwitcher.title", `(uiTap)="openUiPanel('layoutSwitcher', true)"`)}
  }
  ${mobileTool("backgroundColor", "app.tenzo.chooseBackground.button.title", `(uiTap)="openUiPanel('pageBackgroundSelector', true)"`)}
`;

export const mobileElementTools = `
  ${mobileTool("addText", "app.simpleProducts.addText", addText)}
  @if (stickersEnabled && canAddStickers) {
    ${mobileTool("tenzo/stickers", "app.tenzo.stickers.menu.title", `(uiTap)="openUiPanel('stickersMenu', true)"`)}
  }
`;

export const mobileOptions = `
  @if (cartItem$.value?.getProduct()?.getOptions()?.length) {
    ${mobileTool("button/settings", "app.composition.options.button", `(uiTap)="openUiPanel('optionsSelector', true)"`)}
  }
`;

export function orderBarAndPanels(ownPanels = ""): string {
  return `
    <div class="editorUi-portraitOrderPanel">
      @if (editorUi.isPortrait()) {
        <ng-container [ngTemplateOutlet]="order" />
      }
    </div>

    <div class="editorUi-panelSlot">
      <ng-container [ngTemplateOutlet]="panelComponents" />
      ${ownPanels}
      @if (!editorUi.isDesktop()) {
        <ng-container [ngTemplateOutlet]="pictureEditors" />
      }
    </div>
  `;
}

export const chromeStyles = `
  h1 { position: absolute; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%); }
  primary-logo { padding: 0 var(--s2); }
  .editorUi-main-navigation-main { flex: auto; display: flex; align-items: center; justify-content: flex-end; min-width: 0; height: 100%; }
  .firstPictureHint {
    position: absolute;
    inset: var(--s4) 0 auto;
    width: fit-content;
    margin: 0 auto;
    padding: var(--s2) var(--s4);
    border-radius: var(--r-m);
    background: var(--paper);
    box-shadow: var(--shadow-1);
    pointer-events: none;
  }
  /* It would lie on the very place that it speaks of. */
  @media (max-height: 340px) { .firstPictureHint { display: none; } }
  product-and-project-title { margin-right: auto; padding-left: var(--s4); }
  .editorUi-main-navigation-right { padding: 0 var(--s4) 0 var(--s2); }
  .editorUi-portraitOrderPanel { display: grid; padding: 0 var(--s4) var(--s3); }
  .bleedInfoButton { margin-right: var(--s3); }
  .away { visibility: hidden; }
`;
