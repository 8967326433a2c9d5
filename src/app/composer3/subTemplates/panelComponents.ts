/** The content of the frame's panel slot. On the desktop each change is an undo step; elsewhere confirming is. */
export const panelComponents = `
  <ng-template #panelComponents>
    @let isDesktop = composer3Ui.isDesktop();
    @let vertical = composer3Ui.isLandscape();
    @switch (activeUIPanel?.identifier) {
      @case ("pictureEditorsDesktop") {
        @if (isDesktop) {
          <picture-editors-desktop
            [composer]="composer"
            [selectedPicture]="selectedPicture"
            [selectedPictureElement]="singleSelectedPictureElement"
            [framesEnabled]="framesEnabled"
            (onPictureEditAction)="commitOnDesktop()"
            (onChangePictureClicked)="changePicture()"
          />
        }
      }
      @case ("pageBackgroundSelector") {
        <backgrounds-menu
          #pageBackgroundSelector
          [composer]="composer"
          [vertical]="vertical"
          [designedBackgroundsEnabled]="designedBackgroundsEnabled"
          (onBackgroundSelected)="commitOnDesktop()"
        />
      }
      @case ("layoutSwitcher") {
        <layouts-list
          #layoutSwitcher
          [vertical]="vertical"
          [composer]="composer"
          (onLayoutChange)="commitOnDesktop()"
        />
      }
      @case ("textEditorDesktop") {
        <text-editor-desktop
          #textEditorDesktop
          [textElement]="selectedTextElement"
          [composer]="composer"
          (onDelete)="composer3Ui.closePanel()"
          (onTextEditorFocusChange)="textEditorFocus = $event"
        />
      }
      @case ("textEditorEditText") {
        <text-editor-edit-text
          #textEditorEditText
          [composer]="composer"
          [textElement]="selectedTextElement"
          [autoCommit]="isDesktop"
        />
      }
      @case ("textEditorTextStyle") {
        <div class="textEditorFontWrapper">
          <text-editor-text-style
            #textEditorTextStyle
            [composer]="composer"
            [textElement]="selectedTextElement"
            [autoCommit]="isDesktop"
          />
        </div>
      }
      @case ("textEditorTextColor") {
        <text-color-selector
          #textEditorTextColor
          [textElement]="selectedTextElement"
          [orientation]="composer3Ui.isSmallLandscape() ? 'vertical' : 'horizontal'"
          [autoCommit]="isDesktop"
        />
      }
      @case ("stickersMenu") {
        <stickers-menu
          #stickersMenu
          [vertical]="vertical"
          [composer]="composer"
          (onStickerAdded)="commit()"
        />
      }
      @case ("framesMenu") {
        @if (framesEnabled) {
          <frames-menu
            #framesMenu
            [vertical]="vertical"
            [composer]="composer"
            [pictureElement]="singleSelectedPictureElement"
            (onFrameApplied)="commitOnDesktop()"
          />
        }
      }
      @case ("optionsSelector") {
        <ng-container [ngTemplateOutlet]="optionsSelector" />
      }
    }
  </ng-template>

  <ng-template #optionsSelector>
    <cart-item-options
      [commitOnProductOptionChange]="commitOnProductOptionChange"
      [showTitle]="composer3Ui.isDesktop()"
      [cartItem]="cartItem$ | async"
      (productOptionChanged)="onProductOptionChange$.next($event)"
    />
  </ng-template>
`;
