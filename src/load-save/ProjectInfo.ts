type ProductOptions = Readonly<Record<string, string>>;

export interface ProjectInfoJSON {
  readonly id: string;
  readonly title: string;
  readonly productId: number;
  readonly productOptions?: ProductOptions;
  readonly lastModified?: number;
  readonly thumbnailDataUrl?: string | null;
  readonly productGroupId?: number | null;
}

/** The content of a project's description file: all that a list needs to show it. */
export class ProjectInfo {
  constructor(
    readonly id: string,
    readonly title: string,
    readonly productId: number,
    readonly productGroupId: number | null = null,
    readonly productOptions: ProductOptions = {},
    readonly thumbnailDataUrl: string | null = null,
    /** The time of the last save, in milliseconds since 1970. */
    readonly lastModified = Date.now(),
  ) {}

  static fromJSON(json: ProjectInfoJSON): ProjectInfo {
    const { id, title, productId } = json;
    if (!id || !title || !productId) {
      throw new Error(
        `ProjectInfoJSON structure is not valid. Required fields: id=${id}, title=${title}, productId=${productId}`,
      );
    }
    // The list of an imported project must not ask a foreign server for its preview.
    const isImage = /^data:image\//.test(json.thumbnailDataUrl ?? "");
    return new ProjectInfo(
      id,
      title,
      productId,
      json.productGroupId,
      json.productOptions,
      isImage ? json.thumbnailDataUrl : null,
      json.lastModified,
    );
  }

  toJSON(): ProjectInfoJSON {
    const { id, title, productId, productOptions, lastModified } = this;
    const { thumbnailDataUrl, productGroupId } = this;
    return {
      id,
      title,
      productId,
      productOptions,
      lastModified,
      ...(thumbnailDataUrl !== null && { thumbnailDataUrl }),
      ...(productGroupId !== null && { productGroupId }),
    };
  }
}
