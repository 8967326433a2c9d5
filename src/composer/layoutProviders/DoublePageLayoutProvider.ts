import { equals } from "@/zirca/object";
import { pageLayoutProvider } from "../composition/layout/PageLayoutProvider";
import {
  AutoLayoutProvider,
  type AutoLayoutProviderArgs,
  type AutoLayoutProviderJSON,
  type CellCounts,
  readAutoLayoutArgs,
} from "./AutoLayoutProvider";
import type { CellLayout } from "./CellLayout";

const DEFAULT_CELL_COUNTS: CellCounts = [
  [2, 2],
  [3, 2],
  [4, 2],
  [5, 2],
];
const AT_THE_FOLD = [0.5];

export interface DoublePageLayoutProviderJSON extends AutoLayoutProviderJSON {
  readonly doublePaddingsX?: readonly number[] | null;
  readonly doublePaddingsY?: readonly number[] | null;
}

/** Generated layouts for a whole spread. */
@pageLayoutProvider("double")
export class DoublePageLayoutProvider extends AutoLayoutProvider {
  constructor(args: Omit<AutoLayoutProviderArgs, "baseId" | "multipage"> = {}) {
    super({
      ...args,
      baseId: "double",
      multipage: true,
      cellCounts: args.cellCounts ?? DEFAULT_CELL_COUNTS,
      doublePaddingsX: args.doublePaddingsX ?? AT_THE_FOLD,
    });
  }

  static override fromJSON(json: DoublePageLayoutProviderJSON): DoublePageLayoutProvider {
    const { doublePaddingsX, doublePaddingsY } = json;
    return new DoublePageLayoutProvider({
      ...readAutoLayoutArgs(json),
      doublePaddingsX,
      doublePaddingsY,
    });
  }

  /** The base leaves out cell counts that equal its own default, which isn't this provider's. */
  override toJSON(): DoublePageLayoutProviderJSON {
    const { cellCounts, doublePaddingsX, doublePaddingsY } = this;
    return {
      ...super.toJSON("double"),
      cellCounts: structuredClone(cellCounts),
      ...(!equals(doublePaddingsX, AT_THE_FOLD) && { doublePaddingsX: [...doublePaddingsX] }),
      ...(doublePaddingsY.length > 0 && { doublePaddingsY: [...doublePaddingsY] }),
    };
  }

  clone(): DoublePageLayoutProvider {
    return new DoublePageLayoutProvider(this.getConstructorArgs());
  }

  /** A layout that parts at the fold is just two single-page layouts. */
  protected override generateCellLayouts(): CellLayout[] {
    return super.generateCellLayouts().filter((cells) => {
      const fold = cells.getWidth() / 2;
      return cells
        .getCellBounds()
        .some((group) => group.getX() < fold && fold < group.getX() + group.getWidth());
    });
  }
}
