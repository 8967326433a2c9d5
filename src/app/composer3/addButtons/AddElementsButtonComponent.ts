import {
  type AfterViewInit,
  Component,
  Input,
  inject,
  input,
  type OnDestroy,
  output,
  signal,
  viewChild,
} from "@angular/core";
import { take } from "rxjs";
import type { TextElement } from "@/composer/composition/TextElement";
import type { ComposerComponent } from "@/composer/screen/ComposerComponent";
import { FloatingButtonComponent } from "@/vrx-ui/button/floating/FloatingButtonComponent";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { ConnectedOverlayTrigger } from "@/vrx-ui/overlay/ConnectedOverlayTrigger";
import { PopoverComponent } from "@/vrx-ui/overlay/PopoverComponent";
import { ConnectedSheetMenuComponent } from "@/vrx-ui/sheet/ConnectedSheetMenuComponent";
import { SheetMenuItemComponent } from "@/vrx-ui/sheet/SheetMenuItemComponent";
import type { Subscription } from "@/zirca/Signal";
import { createRandomUUID } from "@/zirca/uuid";
import { BrandingService } from "../../services/branding/BrandingService";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { keepText } from "../../utils/keepText";
import { addButtonStyles } from "../buttons/addButtonStyles";
import { AddTextDirective } from "../text/AddTextDirective";

const HIDE_TUTORIAL_KEY = "vrx.addElementsButton.hideTutorial";

/** The round button whose menu adds pictures, a text or stickers. Only the text it adds by itself. */
@Component({
  selector: "add-elements-button",
  imports: [
    AddTextDirective,
    AssetUrlPipe,
    ConnectedOverlayTrigger,
    ConnectedSheetMenuComponent,
    FloatingButtonComponent,
    MessagePipe,
    PopoverComponent,
    SheetMenuItemComponent,
  ],
  template: `
    <div class="addElementsButton" [uiOverlayTriggerFor]="menu">
      <button
        #button
        type="button"
        uiFloatingButton
        aria-haspopup="menu"
        [id]="randomId"
        [attr.aria-label]="label() || tooltip() || ('app.tenzo.addElementsButton.label' | message)"
        [imageUrl]="'images/plus' | assetUrl"
        [size]="size()"
        [title]="tooltip()"
      ></button>
      @if (label()) {
        <!-- The browser's own click on the label's button would close the menu again. -->
        <label
          class="label"
          [for]="randomId"
          [style.color]="primaryColor"
          [title]="tooltip()"
          (click)="$event.preventDefault()"
        >{{ label() }}</label>
      }
    </div>
    <ui-connected-sheet-menu #menu (openChange)="button.isActive = $event; tip.close()">
      <button
        uiSheetMenuItem
        [imageUrl]="'images/button/change_image' | assetUrl"
        [disabled]="!canAddPictures()"
        (itemSelected)="onAddPictureElements.emit()"
      >
        {{ (canAddSinglePictureOnly() ? "app.pictureOperations.addPicture" : "app.pictureOperations.addPictures") | message }}
      </button>
      @if (composer) {
        <button
          #text="addText"
          uiSheetMenuItem
          addText
          [composer]="composer"
          [imageUrl]="'images/addText' | assetUrl"
          [closeOnSelection]="false"
          [disabled]="!text.canAddText"
          (onTextElementAdded)="menu.close(); onTextElementAdded.emit($event)"
        >
          {{ "app.textEditor.addTextElement" | message }}
        </button>
      }
      @if (stickersEnabled()) {
        <button
          uiSheetMenuItem
          [imageUrl]="'images/tenzo/stickers' | assetUrl"
          [disabled]="!canAddStickers()"
          (itemSelected)="onAddStickers.emit()"
        >
          {{ "app.tenzo.stickers.add" | message }}
        </button>
      }
    </ui-connected-sheet-menu>
    <ui-popover #tip [uiConnectedOverlayHasBackdrop]="false" [autoClose]="10">
      <p class="tutorialText">{{ tutorialText }}</p>
    </ui-popover>
  `,
  styles: addButtonStyles,
})
export class AddElementsButtonComponent implements AfterViewInit, OnDestroy {
  private readonly host = injectHostElement();
  private readonly tip = viewChild.required(PopoverComponent);
  private currentComposer: ComposerComponent | null = null;
  private editorChanges: readonly Subscription[] = [];
  private tutorialTimerID?: number;

  readonly size = input(40);
  readonly tooltip = input("");
  readonly label = input("");
  readonly canAddSinglePictureOnly = input(false);
  readonly stickersEnabled = input(false);
  readonly onAddPictureElements = output();
  readonly onTextElementAdded = output<TextElement>();
  readonly onAddStickers = output();

  readonly canAddPictures = signal(false);
  readonly canAddStickers = signal(false);
  /** In milliseconds. */
  readonly tutorialDelay = 2000;
  protected readonly randomId = createRandomUUID();
  protected readonly tutorialText = nuvel.message("app.tenzo.addElementsButton.tutorialTooltip");
  protected readonly primaryColor = inject(BrandingService).primaryColor;

  get composer(): ComposerComponent | null {
    return this.currentComposer;
  }

  @Input()
  set composer(composer: ComposerComponent | null | undefined) {
    for (const changes of this.editorChanges) changes.unsubscribe();
    this.currentComposer = composer ?? null;
    const editor = composer?.getEditor();
    // Besides the page, its content counts: the last empty place may have been filled.
    const signals = editor
      ? [editor.onSelectedPagesChange, editor.onSetView, editor.onPicturesChange]
      : [];
    this.editorChanges = signals.map((changed) => changed.subscribe(() => this.update()));
    this.update();
  }

  ngAfterViewInit(): void {
    if (!this.isTutorialNeeded()) return;
    this.tutorialTimerID = window.setTimeout(() => {
      const tip = this.tip();
      tip.openAtElement(this.host);
      tip.afterClose.pipe(take(1)).subscribe(() => this.setTutorialDone());
    }, this.tutorialDelay);
  }

  ngOnDestroy(): void {
    clearTimeout(this.tutorialTimerID);
    this.composer = null;
  }

  update(): void {
    const editor = this.composer?.getEditor();
    const page = editor?.getTargetPage();
    this.canAddPictures.set(
      !!page && (page.getEmptyPictureElements().length > 0 || page.isAllowed("add-pictures")),
    );
    this.canAddStickers.set(
      !!editor?.getViewPages().some((each) => each.isAllowed("add-stickers")),
    );
  }

  isTutorialNeeded(): boolean {
    return localStorage.getItem(HIDE_TUTORIAL_KEY) !== "true";
  }

  setTutorialDone(): void {
    keepText(localStorage, HIDE_TUTORIAL_KEY, "true");
  }
}
