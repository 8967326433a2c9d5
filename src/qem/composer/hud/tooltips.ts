import type { Tooltip, View, ViewPage } from "../../composition";
import type { Editor } from "../editor/editor";

/** Shares of the box's width and height. */
const ANCHORS: Readonly<Record<string, readonly [number, number]>> = {
  NW: [0, 0],
  NNW: [0.25, 0],
  N: [0.5, 0],
  NNE: [0.75, 0],
  NE: [1, 0],
  ENE: [1, 0.25],
  E: [1, 0.5],
  ESE: [1, 0.75],
  SE: [1, 1],
  SSE: [0.75, 1],
  S: [0.5, 1],
  SSW: [0.25, 1],
  SW: [0, 1],
  WSW: [0, 0.75],
  W: [0, 0.5],
  WNW: [0, 0.25],
  M: [0.5, 0.5],
};

/** A hint of the product definition, on a view or on one of its pages. */
export class PlacedTooltip extends nuvel.ui.Tooltip {
  constructor(
    private readonly model: Tooltip,
    private readonly view: View,
    private readonly viewPage: ViewPage | null,
  ) {
    super(model.getLabel(), String(model.getArrowDirection()).toLowerCase() as "top");
  }

  static createAll(view: View): PlacedTooltip[] {
    return [null, ...view.getViewPages()].flatMap((viewPage) =>
      (viewPage?.getPage() ?? view)
        .getTooltips()
        .map((model) => new PlacedTooltip(model, view, viewPage)),
    );
  }

  placeIn(editor: Editor): void {
    const { model, viewPage } = this;
    const box = (viewPage?.getPage() ?? this.view).getSize();
    const [across, down] = ANCHORS[model.getAnchor()];
    const x = editor.mapX(
      across * box.getWidth() + model.getPosition().getX() + (viewPage?.getX() ?? 0),
    );
    const y = editor.mapY(
      down * box.getHeight() + model.getPosition().getY() + (viewPage?.getY() ?? 0),
    );
    const [dx, dy] = this.getCornerOffset();
    this.setXY(x + dx, y + dy);
  }

  /** From the tip of the arrow. */
  private getCornerOffset(): [number, number] {
    const [arrow, width, height] = [
      this.getArrowSize(),
      this.getOuterWidth(),
      this.getOuterHeight(),
    ];
    switch (this.getDirection()) {
      case "top":
        return [-width / 2, arrow];
      case "bottom":
        return [-width / 2, -arrow - height];
      case "left":
        return [arrow, -height / 2];
      case "right":
        return [-arrow - width, -height / 2];
      default:
        console.log(`Unimplemented handling for arrow direction ${this.model.getArrowDirection()}`);
        return [0, 0];
    }
  }
}
