import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";

export const ORIENTATION = "orientation";

export function hasOrientation(item: CompositionCartItem | null): item is CompositionCartItem {
  if (!item) return false;
  return item.getProduct().hasOption(ORIENTATION) && item.hasOption(ORIENTATION);
}

/** Switches between the first two orientations of a product, and ignores taps until a switch is done. */
export class OrientationSwitch {
  private isSwitching = false;

  async toggle(item: CompositionCartItem): Promise<void> {
    if (this.isSwitching) return;
    const [first, second] = item.getValidOptionValues(ORIENTATION);
    const next = item.getOptionValue(ORIENTATION)?.getId() === first?.getId() ? second : first;
    if (!next) return;
    this.isSwitching = true;
    try {
      await item.setOptionValue(ORIENTATION, next);
    } catch (error) {
      console.warn("The orientation could not be changed:", error);
    } finally {
      this.isSwitching = false;
    }
  }
}
