/** How the size of the book is decided. */
export const Strategy = { AUTOMATIC: 0, PICTURE_COUNT: 1, PAGE_COUNT: 2 } as const;
export type Strategy = (typeof Strategy)[keyof typeof Strategy];

/** Pictures on a page. The numbers end message keys. */
export const PictureQuantity = { FEW: 0, MEDIUM: 1, MANY: 2 } as const;
export type PictureQuantity = (typeof PictureQuantity)[keyof typeof PictureQuantity];

/** A theme as the theme list offers it. */
export class ThemePicture {
  constructor(private readonly theme: qem.resources.Package) {}

  getPackage(): qem.resources.Package {
    return this.theme;
  }
}
