import { register } from "@/nuvel/core/registry";
import type { CategoryRecord } from "../records/catalogue";
import type { Product } from "./product";

export class Category {
  static {
    register(this, "qem.portfolio.Category");
  }

  private products: readonly Product[] = [];

  constructor(private readonly record: CategoryRecord) {}

  /** The key by which the branding knows the category. */
  getName(): string {
    return this.record.name;
  }

  getTitle(): string {
    return this.record.title;
  }

  getDescription(): string {
    return this.record.description;
  }

  getProducts(): readonly Product[] {
    return this.products;
  }

  /** Takes its own out of all products, in its own order. */
  assignProducts(products: ReadonlyMap<number, Product>): void {
    this.products = this.record.productIds.flatMap((id) => products.get(id) ?? []);
  }

  static fromObjects(records: readonly CategoryRecord[]): Category[] {
    return records.map((record) => new Category(record));
  }
}
