import { register } from "@/nuvel/core/registry";
import type { PresentationModelRecord, PresentationNodeRecord } from "../records/presentation";
import type { OptionChoice } from "../records/values";
import { LocalizedPresentationResources } from "./localized-resources";
import {
  PresentationImage,
  type PresentationResource,
  PresentationVarImage,
  PresentationYouTubeVideo,
} from "./resource";

/** The resources for one option choice, and the nodes that a further choice leads to. */
export class PresentationTreeNode {
  static {
    register(this, "qem.presentation.PresentationTreeNode");
  }

  constructor(
    private readonly productOptionName: string | null,
    private readonly productOptionValue: string | null,
    private readonly resources: readonly LocalizedPresentationResources[],
    private readonly children: readonly PresentationTreeNode[],
  ) {}

  /** Null at the root, as is the value. */
  getProductOptionName(): string | null {
    return this.productOptionName;
  }

  getProductOptionValue(): string | null {
    return this.productOptionValue;
  }

  getPresentationResources(): readonly LocalizedPresentationResources[] {
    return this.resources;
  }

  getChildren(): readonly PresentationTreeNode[] {
    return this.children;
  }

  /** Those of the deepest node that the options lead to, then the global ones of the nodes above it. */
  getPresentationResourcesByOptions(
    options: OptionChoice,
  ): readonly LocalizedPresentationResources[] {
    const chosen = this.children.find(
      ({ productOptionName, productOptionValue }) =>
        productOptionName !== null &&
        productOptionValue !== null &&
        options[productOptionName] === productOptionValue,
    );
    const found = chosen?.getPresentationResourcesByOptions(options) ?? [];
    return found.length > 0
      ? [...found, ...this.resources.filter((resource) => resource.isGlobal())]
      : this.resources;
  }

  static fromObject(record: PresentationNodeRecord): PresentationTreeNode {
    return new PresentationTreeNode(
      record.productOptionName ?? null,
      record.productOptionValue ?? null,
      record.resources.map(LocalizedPresentationResources.fromObject),
      record.children.map(PresentationTreeNode.fromObject),
    );
  }
}

/** How the shop shows one kind of product, one category or one teaser. */
export class PresentationModel {
  static {
    register(this, "qem.presentation.PresentationModel");
  }

  constructor(
    private readonly metaData: Readonly<Record<string, unknown>>,
    private readonly rootNode: PresentationTreeNode,
  ) {}

  getMetaData(): Readonly<Record<string, unknown>> {
    return this.metaData;
  }

  getRootNode(): PresentationTreeNode {
    return this.rootNode;
  }

  getMasterPresentationImage(locale?: string): PresentationImage | null {
    return this.getMaster(PresentationImage, locale);
  }

  getMasterPresentationVarImage(locale?: string): PresentationVarImage | null {
    return this.getMaster(PresentationVarImage, locale);
  }

  getMasterPresentationVideo(locale?: string): PresentationYouTubeVideo | null {
    return this.getMaster(PresentationYouTubeVideo, locale);
  }

  /** The first of its kind that shows the product whatever the options. */
  private getMaster<T extends PresentationResource>(
    kind: abstract new (...args: never[]) => T,
    locale?: string,
  ): T | null {
    for (const resources of this.rootNode.getPresentationResources()) {
      const resource = resources.getResource(locale);
      if (resource instanceof kind) return resource;
    }
    return null;
  }

  static fromObject(record: PresentationModelRecord): PresentationModel {
    return new PresentationModel(record.metaData, PresentationTreeNode.fromObject(record.rootNode));
  }
}
