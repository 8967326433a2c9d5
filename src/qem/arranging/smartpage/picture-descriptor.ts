/** What matching and arranging know of a picture. It never changes, so all may share it. */
export class OrientedPictureDescriptor {
  /** Pixels, as the picture is seen. */
  readonly uprightSize: nuvel.Dimension;
  private readonly text: string;

  constructor(
    /** The picture's index in the list that is arranged. */
    private readonly id: number,
    private readonly size: nuvel.Dimension,
    /** Quarter turns. */
    private readonly orientation: number,
    private readonly filename: string,
    private readonly timestamp: number,
  ) {
    this.uprightSize = orientation % 2 === 1 ? size.swap() : size;
    this.text = `[${id} ${size} ${orientation}]`;
  }

  getId(): number {
    return this.id;
  }

  getSize(): nuvel.Dimension {
    return this.size;
  }

  getOrientation(): number {
    return this.orientation;
  }

  getMetaFilename(): string {
    return this.filename;
  }

  /** When it was taken, or else last changed. */
  getExifTimestamp(): number {
    return this.timestamp;
  }

  clone(): this {
    return this;
  }

  /** All that a match depends on. */
  toString(): string {
    return this.text;
  }
}

export function describePictures(
  pictures: readonly nuvel.io.Picture[],
  toQuarterTurns = nuvel.io.orientationToRotation,
): OrientedPictureDescriptor[] {
  return pictures.map(
    (picture, index) =>
      new OrientedPictureDescriptor(
        index,
        picture.getDimension(),
        toQuarterTurns(picture.getOrientation()),
        picture.getName(),
        picture.getExifDate() ?? picture.getLastModified(),
      ),
  );
}
