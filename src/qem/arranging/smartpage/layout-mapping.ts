/** Which picture goes into which frame of a layout, and how well that looks: lower is better. */
export class LayoutMapping {
  constructor(
    private readonly layoutId: string,
    /** Placeholder indexes by picture id. */
    private readonly links: ReadonlyMap<number, number>,
    private beautyRating: number,
  ) {}

  getLayoutId(): string {
    return this.layoutId;
  }

  getPictureIds(): number[] {
    return [...this.links.keys()];
  }

  getPicturePlaceholderLink(pictureId: number): number {
    return this.links.get(pictureId) ?? -1;
  }

  getBeautyRating(): number {
    return this.beautyRating;
  }

  setBeautyRating(rating: number): void {
    this.beautyRating = rating;
  }

  clone(): LayoutMapping {
    return new LayoutMapping(this.layoutId, this.links, this.beautyRating);
  }
}
