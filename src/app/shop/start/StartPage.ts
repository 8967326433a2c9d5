import { Component, inject, signal, type WritableSignal } from "@angular/core";
import { PageHeader } from "../../common/navigation/bar/PageHeader";
import type { ProductCategory } from "../catalogue/ProductCategory";
import { ProductService } from "../ProductService";
import { getImageUrl } from "../presentationImage";

interface CategoryTile {
  readonly category: ProductCategory;
  readonly price: string;
  readonly picture: WritableSignal<string | undefined>;
}

/** The shop's window: what the retailer makes of photos, and from which price on. */
@Component({
  selector: "start-page",
  imports: [PageHeader],
  template: `
    <page-header />
    <main class="page-content">
      <section class="teaser">
        @if (teaser().picture; as source) {
          <img #image class="fade-in" alt="" [src]="source" (load)="image.classList.add('loaded')" />
        }
        <div>
          <h1>{{ message("app.startpage.title") }}</h1>
          <p>{{ message("app.startpage.intro.text") }}</p>
          <a class="btn quiet fade-in" [class.loaded]="teaser().link" [attr.href]="teaser().link">
            {{ message("app.startpage.start.text") }}
          </a>
        </div>
      </section>

      <h2>{{ message("app.startpage.categories.title") }}</h2>
      @if (failed()) {
        <div class="page-notice" role="alert">
          <p class="outcome bad">{{ message("app.startpage.failed.text") }}</p>
          <button type="button" class="btn" (click)="loadCategories()">
            {{ message("app.startpage.retry.text") }}
          </button>
        </div>
      }
      <ul class="category-tiles" [attr.aria-busy]="!tiles()">
        @for (tile of tiles(); track tile.category.getName()) {
          <li>
            <button type="button" class="category-tile" (click)="tile.category.open()">
              <span class="category-picture">
                @if (tile.picture(); as source) {
                  <img
                    #image
                    class="fade-in"
                    alt=""
                    [src]="source"
                    (load)="image.classList.add('loaded')"
                  />
                }
              </span>
              <b>{{ tile.category.getTitle() }}</b>
              <span>{{ tile.price }}</span>
            </button>
          </li>
        } @empty {
          @if (!tiles() && !failed()) {
            @for (place of places; track place) {
              <li class="category-tile" aria-hidden="true">
                <span class="category-picture"></span>
                <b></b>
                <span></span>
              </li>
            }
          }
        }
      </ul>
    </main>
  `,
})
export class StartPage {
  private readonly products = inject(ProductService);
  protected readonly message = nuvel.message;
  protected readonly tiles = signal<readonly CategoryTile[] | undefined>(undefined);
  /** As many as a window shows at first, until the tiles are known. */
  protected readonly places = [1, 2, 3, 4, 5, 6] as const;
  protected readonly failed = signal(false);
  protected readonly teaser = signal<{ readonly picture?: string; readonly link?: string }>({});

  constructor() {
    this.products.setActiveCategory(null);
    this.loadCategories();
    this.loadTeaser();
  }

  protected async loadCategories(): Promise<void> {
    this.failed.set(false);
    try {
      const categories = await this.products.getCategories();
      this.tiles.set(categories.map((category) => this.createTile(category)));
    } catch (error) {
      console.error("The categories could not be loaded:", error);
      this.failed.set(true);
    }
  }

  private async loadTeaser(): Promise<void> {
    const model = await loadPresentation("teaser_startPage");
    const link = model?.getMetaData()["linkUrl"];
    this.teaser.set({
      picture: model && getImageUrl(model, 2560, 800),
      link: typeof link === "string" ? link : undefined,
    });
  }

  private createTile(category: ProductCategory): CategoryTile {
    const { price } = category;
    const picture = signal<string | undefined>(undefined);
    loadPresentation(`category_${category.getName()}`).then((model) =>
      picture.set(model && getImageUrl(model, 640, 440)),
    );
    return {
      category,
      picture,
      price: Number.isFinite(price)
        ? nuvel.message("app.products.price.from.text", nuvel.formatter.formatPrice(price))
        : "",
    };
  }
}

/** The shop does without a picture that doesn't come. */
async function loadPresentation(
  type: string,
): Promise<qem.presentation.PresentationModel | undefined> {
  try {
    return await qem.presentation.presentationService.loadPresentationModel(type);
  } catch (error) {
    console.warn(`There is no picture of "${type}":`, error);
    return undefined;
  }
}
