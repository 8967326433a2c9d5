import { inject } from "@angular/core";
import type { DesignCategory } from "@/composer/content/DesignCategory";
import {
  type DesignContentByType,
  type DesignContentType,
  OnlineDesignContentService,
} from "../core/OnlineDesignContentService";
import { keepWhileOnline } from "./keepWhileOnline";

/** The design content of one kind, and the category at which its panel was left. */
export abstract class DesignContentSource<Type extends DesignContentType> {
  private readonly contentService = inject(OnlineDesignContentService);
  private lastSelectedCategoryId: string | null = null;

  protected abstract readonly contentType: Type;

  protected readonly getContent: () => Promise<DesignContentByType[Type]> = keepWhileOnline(() =>
    this.contentService.loadContent(this.contentType),
  );

  /** Those that hold something of the kind. */
  readonly getCategories = keepWhileOnline(() =>
    this.contentService.loadCategories(this.contentType),
  );

  async getCategory(id: string): Promise<DesignCategory | null> {
    return (await this.getCategories()).find((category) => category.getId() === id) ?? null;
  }

  getLastSelectedCategoryId(): string | null {
    return this.lastSelectedCategoryId;
  }

  setLastSelectedCategoryId(categoryId: string): void {
    this.lastSelectedCategoryId = categoryId;
  }
}
