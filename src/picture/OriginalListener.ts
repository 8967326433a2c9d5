import type { Picture } from "./Picture";

/** Hears what happens to the picture that it stands for. */
export interface OriginalFollower {
  handleChange(): void;
  handleDelete(): void;
  setOriginal(original: Picture): void;
}

/**
 * Passes on what a picture tells. A photo outlives the pages that were only tried out, copied or undone: it must not keep
 * them in memory.
 */
export class OriginalListener {
  private readonly follower: WeakRef<OriginalFollower>;

  constructor(
    private readonly original: Picture,
    follower: OriginalFollower,
  ) {
    this.follower = new WeakRef(follower);
    original.onChange.connect(this.passChange, this);
    original.onDelete.connect(this.passDelete, this);
    original.onReplace.connect(this.passReplacement, this);
    abandoned.register(follower, this, this);
  }

  end(): void {
    const { original } = this;
    original.onChange.disconnect(this.passChange, this);
    original.onDelete.disconnect(this.passDelete, this);
    original.onReplace.disconnect(this.passReplacement, this);
    abandoned.unregister(this);
  }

  private passChange(): void {
    this.follower.deref()?.handleChange();
  }

  private passDelete(): void {
    this.follower.deref()?.handleDelete();
  }

  private passReplacement(picture: Picture): void {
    this.follower.deref()?.setOriginal(picture);
  }
}

const abandoned = new FinalizationRegistry<OriginalListener>((listener) => listener.end());
