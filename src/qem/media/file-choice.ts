type Picture = nuvel.io.Picture;

/** Files that were chosen together. They come in batches. */
export class FileChoice {
  /** What the list shows for them. */
  readonly pictures: Picture[] = [];
  /** Those that are new in the list. */
  addedCount = 0;
  /** Whether some had lost their files. Who chooses them again wants them back, and not once more. */
  hasFoundLost = false;
  private readonly known: ReadonlyMap<string, Picture>;

  /** With what the list and its consumer had before. */
  constructor(known: readonly Picture[]) {
    this.known = new Map(known.map((picture) => [describePixels(picture), picture]));
  }

  /** Returns what the list shows for a batch: known pictures stay, and read the files that were chosen last. */
  take(batch: readonly Picture[]): readonly Picture[] {
    const pictures = batch.map((each) => {
      const known = this.known.get(describePixels(each));
      if (known && follow(known, each)) this.hasFoundLost = true;
      return known ?? each;
    });
    this.pictures.push(...pictures);
    return pictures;
  }
}

/**
 * Each time it is chosen, a file comes with another id, and a saved design holds the server's copy. Photos of online albums
 * have no size.
 */
export function describeFile(picture: Picture): string {
  return picture.getSize() > 0 ? `${picture.getSize()} ${picture.getName()}` : picture.getId();
}

/** A copy that went up smaller doesn't stand in for its file, which may be wanted in a larger format. */
function describePixels(picture: Picture): string {
  return `${describeFile(picture)} ${picture.getDimension().getArea()}`;
}

/** Prints, designs and carts hold on to their photo, so it reads the new file. Returns whether it had lost its own. */
function follow(photo: Picture, chosenAgain: Picture): boolean {
  const [file, found] = [photo, chosenAgain].map(qem.io.HybridPicture.getInitialOf);
  const { UploaderPicture } = nuvel.io;
  if (!(file instanceof UploaderPicture && found instanceof UploaderPicture)) return false;
  const wasLost = file.follow(found);
  if (wasLost) (photo as qem.io.HybridPicture).change();
  return wasLost;
}
