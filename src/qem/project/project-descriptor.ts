import { IllegalArgumentError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { portfolio } from "../portfolio/portfolio";
import type { Product } from "../portfolio/product";
import type { ProjectDescriptorRecord } from "../records/projects";
import type { OptionChoice } from "../records/values";
import type { ProjectServiceType } from "./project-service";

type DescriptorRecord = Omit<ProjectDescriptorRecord, "expiration" | "sizeInBytes"> &
  Partial<Pick<ProjectDescriptorRecord, "expiration" | "sizeInBytes">>;

/** Seven days. */
const DELETION_WARNING_TIME = 604_800_000;

/** What is known of a saved project before its design is loaded. */
export class ProjectDescriptor {
  static {
    register(this, "qem.project.ProjectDescriptor");
  }

  private projectServiceType: ProjectServiceType | null = null;
  private expiration = -1;
  private sizeInBytes = 0;

  constructor(
    private readonly id: string,
    private name: string,
    private description: string,
    private readonly productId: number,
    private readonly productGroupId: number | null,
    /** Whether the project can be opened. */
    private available = true,
    /** Whether its product is no longer offered. */
    private expiredProduct = false,
    private options: OptionChoice = {},
    private lastModified = Date.now(),
  ) {}

  static fromObject(record: DescriptorRecord): ProjectDescriptor {
    const descriptor = new ProjectDescriptor(
      record.id,
      record.name,
      record.description,
      Number(record.productId),
      record.productGroupId == null ? null : Number(record.productGroupId),
      record.available ?? true,
      false,
      record.options,
      record.lastModified,
    );
    descriptor.expiration = record.expiration ?? -1;
    descriptor.sizeInBytes = record.sizeInBytes ?? 0;
    return descriptor;
  }

  static fromObjects(records: readonly DescriptorRecord[]): ProjectDescriptor[] {
    return records.map(ProjectDescriptor.fromObject);
  }

  toObject(): ProjectDescriptorRecord {
    const { id, name, description, productId, productGroupId } = this;
    const { available, options, lastModified, expiration, sizeInBytes } = this;
    return {
      id,
      name,
      description,
      productId,
      productGroupId,
      available,
      options,
      lastModified,
      expiration,
      sizeInBytes,
    };
  }

  getId(): string {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  setName(name: string): void {
    this.name = name;
  }

  getDescription(): string {
    return this.description;
  }

  setDescription(description: string): void {
    this.description = description;
  }

  getProductId(): number {
    return this.productId;
  }

  getProductGroupId(): number | null {
    return this.productGroupId;
  }

  /** The product, or the one of its group that stands in for it; null when the shop sells neither. */
  findProduct(): Product | null {
    try {
      return portfolio.getProductWithFallbackToGroupIdAndOptions(
        this.productId,
        this.productGroupId,
        this.options,
      );
    } catch (error) {
      if (error instanceof IllegalArgumentError) return null;
      throw error;
    }
  }

  getOptions(): OptionChoice {
    return this.options;
  }

  setOptions(options: OptionChoice): void {
    this.options = options;
  }

  isAvailable(): boolean {
    return this.available;
  }

  setAvailable(available: boolean): void {
    this.available = available;
  }

  hasExpiredProduct(): boolean {
    return this.expiredProduct;
  }

  setExpiredProduct(expired: boolean): void {
    this.expiredProduct = expired;
  }

  /** Milliseconds since 1970. */
  getLastModified(): number {
    return this.lastModified;
  }

  updateLastModified(): void {
    this.lastModified = Date.now();
  }

  /** Milliseconds since 1970 at which the server deletes the project; negative for never. */
  getExpiration(): number {
    return this.expiration;
  }

  willBeDeletedSoon(): boolean {
    return this.expiration >= 0 && this.expiration - DELETION_WARNING_TIME <= Date.now();
  }

  getSizeInBytes(): number {
    return this.sizeInBytes;
  }

  /** Null until a service has listed or saved the project. */
  getProjectServiceType(): ProjectServiceType | null {
    return this.projectServiceType;
  }

  setProjectServiceType(type: ProjectServiceType): void {
    this.projectServiceType = type;
  }
}
