import { Component, input, type OnInit, signal } from "@angular/core";
import { compositionOf } from "../../cart/cartItemWorkflow/Hooks";

/** CSS pixels, of the longer side. */
const SIZE = 260;

/** The first two views of a product, as a theme would make them. */
@Component({
  selector: "theme-sample",
  template: `
    @for (url of urls(); track $index) {
      <img alt="" [src]="url" />
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--s3);
      height: 270px;
      padding: var(--s6);
      background: var(--accent-tint);
    }
    img { min-width: 0; max-height: 100%; box-shadow: var(--shadow-2); animation: dialog-appear 250ms; }
  `,
})
export class ThemeSample implements OnInit {
  readonly cartItem = input.required<qem.cart.CompositionCartItem>();
  readonly theme = input.required<qem.resources.Package>();
  protected readonly urls = signal<readonly string[]>([]);

  async ngOnInit(): Promise<void> {
    try {
      this.urls.set(await this.draw());
    } catch (error) {
      console.warn("A theme is offered without its picture:", error);
    }
  }

  private async draw(): Promise<string[]> {
    const sample = compositionOf(this.cartItem().clone())!;
    sample.setSelectedPackageUris([this.theme().getUri()]);
    await sample.applyFirstLayout();
    const views = sample.getViews().slice(0, 2);
    qem.arvix.fillWithSamples(views.flatMap((view) => view.getPages()));
    const images = views.map((view) => {
      const renderer = new qem.composition.rendering.Renderer();
      renderer.setShowPlaceholders(false);
      return renderer.createViewImage(view, SIZE * devicePixelRatio);
    });
    return (await Promise.all(images)).map((image) => image.src);
  }
}
