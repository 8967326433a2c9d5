import {
  Component,
  ElementRef,
  EventEmitter,
  Input,
  inject,
  NgZone,
  type OnChanges,
  type OnDestroy,
  Output,
} from "@angular/core";
import { CartItemService } from "../../../cart/CartItemService";
import { CanvasNews } from "../../../shared/canvas/CanvasNews";
import { injectByName } from "../../../utils/bridge/injectByName";
import { downgrade } from "../../../utils/bridge/marks";
import { ComposerService } from "../../ComposerService";
import { PictureEditorService } from "../../pictureEditor/PictureEditorService";
import { readCanvas } from "./readCanvas";

/** Milliseconds in which the screen around the editor lays itself out. */
const LAYOUT_TIME = 300;

/**
 * Makes an older editor of its own element, and announces it to the application. The editor lives outside Angular's
 * zone, so that a gesture checks no bindings: whoever listens to it has to enter the zone. Needs the late script.
 */
@downgrade()
@Component({
  selector: "editor-component",
  template: "",
  styles: ":host { display: block; outline: none; }",
})
export class EditorComponent implements OnChanges, OnDestroy {
  @Input() cartItem?: qem.cart.CompositionCartItem | null;
  /** Each time that an item has been bound. */
  @Output() readonly onEditor = new EventEmitter<qem.composer.Editor>();

  private readonly zone = inject(NgZone);
  private readonly composer = inject(ComposerService);
  private readonly cartItems = inject(CartItemService);
  private readonly pictureEditor = injectByName<PictureEditorService>(PictureEditorService.name);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly editor = this.zone.runOutsideAngular(() => new qem.composer.Editor(this.element));
  private readonly news = this.zone.runOutsideAngular(
    () => new CanvasNews(() => readCanvas(this.editor)),
  );
  private layoutTimer?: number;

  constructor() {
    this.editor
      .getAction("editPicture")
      .onExecute()
      .add((picture) => this.openPictureEditor(picture as qem.picedit.EditablePicture));
    const { editor, news } = this;
    editor.onViewChanged().add(news.update);
    editor.onElementSelectionChanged().add(news.update);
    // Also after each step of the history.
    editor.onSelectedElementChanged().add(news.update);
  }

  ngOnChanges(): void {
    const { cartItem, editor, zone } = this;
    if (!cartItem) return;
    zone.runOutsideAngular(() => editor.setCartItem(cartItem));
    this.onEditor.emit(editor);
    this.composer.editor = editor;
    clearTimeout(this.layoutTimer);
    this.layoutTimer = zone.runOutsideAngular(() =>
      window.setTimeout(() => this.showPendingView(), LAYOUT_TIME),
    );
  }

  ngOnDestroy(): void {
    this.news.end();
    clearTimeout(this.layoutTimer);
    if (this.composer.editor === this.editor) this.composer.editor = null;
    // The screen's other parts go in the same turn, and still take their listeners off the editor.
    queueMicrotask(() => this.editor.isDestroyed() || this.editor.destroy());
  }

  openPictureEditor(picture: qem.picedit.EditablePicture): void {
    this.zone.run(() =>
      this.pictureEditor.openPictureEditor({ picture, adaptCropperTargetSize: false }),
    );
  }

  private showPendingView(): void {
    const { editor, cartItems } = this;
    editor.fit();
    const index = Number(cartItems.getCurrentView());
    const composition = editor.getComposition();
    if (!index || !composition) return;
    editor.setView(composition.getViews().at(index) ?? editor.getView());
    cartItems.setCurrentView(null);
  }
}
