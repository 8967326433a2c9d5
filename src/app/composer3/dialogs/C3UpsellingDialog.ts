import {
  type AfterViewInit,
  Component,
  type ElementRef,
  type OnDestroy,
  signal,
  viewChild,
} from "@angular/core";
import type { Subscription } from "rxjs";
import { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import type {
  C3UpsellingDialogSession,
  UpsellingEvent,
} from "../upselling/C3UpsellingDialogSession";
import "../../shop/options/platformWidgets.css";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { FormatPricePipe } from "../../shared/pipes/FormatPricePipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

/** In pixels. */
const PREVIEW_SIZE = 1024;

export interface C3UpsellingDialogData {
  readonly upsellingSession: C3UpsellingDialogSession;
}

/** Shows the steps of an upselling session. It closes with the item to order, or with false. */
@downgrade()
@Component({
  selector: "c3-upselling-dialog",
  imports: [FormatPricePipe, MessagePipe, TapDirective],
  template: `
    @let converted = previewCartItem();
    <h1 id="c3-upselling-dialog-title">{{ "app.editor.upselling.title" | message }}</h1>
    <div class="dialog-content">
      <div #selectorArea [hidden]="converted"></div>
      @if (converted) {
        <p>{{ "app.editor.upsellingDialog.productChanged.info" | message }}</p>
        <div class="preview">
          @if (previewUrl(); as url) {
            <img [src]="url" [alt]="converted.getProductName()" />
          }
        </div>
        <p class="price">{{ converted.getPrice() | formatPrice }}</p>
      }
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (uiTap)="converted ? previewCartItem.set(null) : upsellingSession.undo()">
        {{ "app.editor.upsellingDialog.back" | message }}
      </button>
      @if (converted) {
        <button type="button" class="btn quiet" (uiTap)="edit()">
          {{ "app.editor.upsellingDialog.edit" | message }}
        </button>
      }
      <!-- One button for both, so that the focus stays on it. -->
      <button type="button" class="btn continue" (uiTap)="converted ? accept() : upsellingSession.nextStep()">
        {{ (converted ? "app.editor.upsellingDialog.acceptPreview" : "app.editor.upsellingDialog.next") | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
  styles: `
    .dialog-content { width: 640px; max-width: 100%; }
    .preview { flex: none; display: flex; justify-content: center; height: min(300px, 35vh); padding: var(--s4); border-radius: var(--r-m); background: var(--ground); }
    img { width: 100%; object-fit: contain; filter: drop-shadow(0 2px 4px rgb(0 0 0 / 20%)); }
    .price { font-size: var(--t20); font-weight: 500; text-align: right; }
  `,
})
export class C3UpsellingDialog
  extends AbstractDialog<C3UpsellingDialogData, qem.cart.CartItem | false>
  implements AfterViewInit, OnDestroy
{
  private readonly selectorArea = viewChild.required<ElementRef<HTMLElement>>("selectorArea");
  private events?: Subscription;
  /** It keeps its own scroll position when a value is picked. */
  private selector?: UpsellingEvent["selector"];

  readonly upsellingSession = this.data.upsellingSession!;
  /** Set while the converted design is shown in place of a selector. */
  readonly previewCartItem = signal<CompositionCartItem | null>(null);
  protected readonly previewUrl = signal<string | null>(null);

  ngAfterViewInit(): void {
    this.events = this.upsellingSession.subscribeToUpsellingEvents((event) => this.show(event));
  }

  ngOnDestroy(): void {
    this.events?.unsubscribe();
    this.selector?.destroy();
  }

  accept(): void {
    const item = this.previewCartItem();
    if (item) this.finish(item);
  }

  edit(): void {
    const item = this.previewCartItem();
    if (!item) throw new Error("previewCartItem is not present");
    this.upsellingSession.restartEditorWithCartItem(item);
    this.finish(false);
  }

  private finish(answer: qem.cart.CartItem | false): void {
    this.close(answer);
    this.upsellingSession.end();
  }

  private show(event: UpsellingEvent): void {
    const { cartItem } = event;
    if (event.cancelled) this.finish(false);
    else if (!event.finished) this.showSelector(event.selector);
    else if (cartItem) {
      if (event.warnings) console.warn("Upselling has changed other options:", event.warnings);
      if (event.showPreview && cartItem instanceof CompositionCartItem) this.showPreview(cartItem);
      else this.finish(cartItem);
    }
  }

  private showSelector(selector: UpsellingEvent["selector"]): void {
    this.previewCartItem.set(null);
    if (!selector) return;
    this.selector?.destroy();
    this.selector = selector;
    this.selectorArea().nativeElement.replaceChildren(selector.element);
  }

  private async showPreview(item: CompositionCartItem): Promise<void> {
    this.previewCartItem.set(item);
    this.previewUrl.set(null);
    const [view] = (await item.getProject()).getViewModels().getFirst("preview").getViews();
    const { ViewImageLoader } = await import("@/composer/rendering/image/ViewImageLoader");
    const options = { size: PREVIEW_SIZE, noImageBitmap: true } as const;
    const image = await ViewImageLoader.loadImage(view, options);
    if (item === this.previewCartItem()) this.previewUrl.set(image.src);
  }
}
