import { categoryNameOf } from "./categoryName";

/** Enough for the largest tile of each kind on a dense screen. */
export const tilePixels = { SMALL: 640, MEDIUM: 1024, LARGE: 1600 } as const;

/** Where a tile's picture lies: that of its presentation type, else its own. */
export async function getTilePictureUrl(
  type: string | null,
  size: qem.presentation.PresentationVarImageType,
  ownImage: qem.presentation.PresentationImage | null = null,
): Promise<string | null> {
  const model = type
    ? await qem.presentation.presentationService.loadPresentationModel(type)
    : null;
  const image = model?.getMasterPresentationImage() ?? ownImage;
  const url = model?.getMasterPresentationVarImage()?.getUrl(size) ?? image?.getUrl();
  return url ? qem.presentation.getImageUrl(url, tilePixels[size]) : null;
}

/** The presentation types of the start page's tiles, from the branding's list of categories. */
export function listTileTypes(categories: unknown): string[] {
  if (!Array.isArray(categories)) return [];
  return categories.flatMap((entry: { readonly id?: string } | null) =>
    entry?.id ? [`category_${categoryNameOf(entry.id)}`] : [],
  );
}
