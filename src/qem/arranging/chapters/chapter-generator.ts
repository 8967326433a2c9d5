import type { OrientedPictureDescriptor } from "../../smartpage/picture-descriptor";
import { cluster } from "./clustering";

/** Pictures that were taken close together, and get pages of their own. */
export class Chapter {
  constructor(readonly pictures: readonly OrientedPictureDescriptor[]) {}

  getPictureCount(): number {
    return this.pictures.length;
  }

  getPictureDescriptor(index: number): OrientedPictureDescriptor {
    return this.pictures[index];
  }
}

export class ChapterGenerator {
  generate(descriptors: readonly OrientedPictureDescriptor[]): Chapter[] {
    const starts = cluster(descriptors.map((descriptor) => descriptor.getExifTimestamp()));
    return starts.map((start, i) => new Chapter(descriptors.slice(start, starts[i + 1])));
  }
}
