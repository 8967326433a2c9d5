import lockIcon from "lucide-static/icons/link-2.svg?raw";
import type { Element } from "../../composition";
import { createComponent } from "../../ui/elements";
import { SetupElementCommand } from "../commands";
import { OneTimeDialog } from "../dialogs";
import { getGrowth } from "../hud/anchors";
import { createIconButton } from "../icon-button";
import type { Editor } from "./editor";
import { EditorLink } from "./editor-link";
import "./coords-dialog.css";

const KEY = "qem.composer.coordsDialog";
const { NORTH_WEST, NORTH, NORTH_EAST, WEST, CENTER, EAST, SOUTH_WEST, SOUTH, SOUTH_EAST } =
  nuvel.Direction;
const ANCHORS = [NORTH_WEST, NORTH, NORTH_EAST, WEST, CENTER, EAST, SOUTH_WEST, SOUTH, SOUTH_EAST];
const FIELDS = ["x", "y", "width", "height", "angle"] as const;

type Values = Record<(typeof FIELDS)[number], number>;

const format = (value: number) => nuvel.formatter.formatNumber(value, 2);
const openDialogs = new WeakMap<Editor, CoordsDialog>();
let lastPosition: nuvel.Point | null = null;

/** Position, size and angle of whichever element is selected, to be typed. The editor stays usable beside it. */
export class CoordsDialog extends OneTimeDialog {
  static {
    nuvel.register(this, "qem.composer.CoordsDialog");
  }

  private readonly fields = new Map(FIELDS.map((name) => [name, this.addField(name)]));
  private readonly lockButton = new nuvel.ui.ToggleButton();
  private readonly anchorButtons = new Map(
    ANCHORS.map((anchor) => [anchor, this.addAnchorButton(anchor)]),
  );
  private anchor: nuvel.Direction = CENTER;

  constructor(private readonly editor: Editor) {
    super(`${KEY}.title`);
    this.setModal(false).closeWith(editor);
    this.append(
      createIconButton(
        lockIcon,
        "aspect-ratio-lock",
        nuvel.message(`${KEY}.lock`),
        this.lockButton,
      ),
    );
    new EditorLink(this, () => [
      [editor.onElementSelectionChanged(), this.updateState],
      [editor.onSelectedElementChanged(), this.updateState],
      [editor.onSetComposition(), this.destroy],
    ]).set(editor);
    this.updateState();
  }

  /** An editor has one at most. It opens where the last one was left. */
  static openFor(editor: Editor): void {
    if (openDialogs.get(editor)?.isDestroyed() === false) return;
    const dialog = new CoordsDialog(editor);
    openDialogs.set(editor, dialog);
    dialog.open();
    if (lastPosition)
      dialog
        .setCentered(false)
        .setXY(lastPosition.getX(), lastPosition.getY(), nuvel.ui.window)
        .updateLayout();
    dialog.onMoved().add(() => {
      lastPosition = dialog.getPosition(nuvel.ui.window);
    });
  }

  private addField(name: keyof Values): nuvel.ui.TextField {
    const field = new nuvel.ui.TextField();
    field.element.inputMode = "decimal";
    field.on("change", () => this.updateCompositionElement(), this);
    this.append(createComponent("label", name, nuvel.message(`${KEY}.${name}`)).append(field));
    return field;
  }

  private addAnchorButton(anchor: nuvel.Direction): nuvel.ui.ToggleButton {
    const name = nuvel.Direction.toClass(anchor);
    const button = new nuvel.ui.ToggleButton()
      .addClass(name)
      .setToolTip(nuvel.message(`${KEY}.anchor.${name}`));
    button.onTrigger().add(() => this.setAnchor(anchor));
    this.getOrCreateChild("div", "anchors").append(button);
    return button;
  }

  setAnchor(anchor: nuvel.Direction): void {
    this.anchor = anchor;
    this.updateState();
  }

  /** From the reference point to the centre. */
  private getWayToCentre(width: number, height: number, rotation: number): nuvel.graphics.Vector2 {
    const [x, y] = getGrowth(this.anchor);
    return new nuvel.graphics.Vector2((x * width) / 2, (y * height) / 2).rotate(rotation);
  }

  private getValues(element: Element | null): Values {
    const { x, y, width, height, rotation } = element?.getBox() ?? new nuvel.graphics.Box2();
    const way = this.getWayToCentre(width, height, rotation);
    return {
      x: x - way.x,
      y: y - way.y,
      width,
      height,
      angle: nuvel.math.normalizeDegrees(nuvel.math.toDegrees(rotation)),
    };
  }

  updateState(): void {
    const element = this.editor.getSelectedElement();
    const [mayMove, mayResize] = [
      element?.isMoveAllowed() ?? false,
      element?.isResizeAllowed() ?? false,
    ];
    if (element && !mayMove) this.anchor = CENTER;
    const allowed = {
      x: mayMove,
      y: mayMove,
      width: mayResize,
      height: mayResize,
      angle: element?.isRotateAllowed() ?? false,
    };
    const values = this.getValues(element);
    for (const [name, field] of this.fields)
      field.setValue(format(values[name])).setEnabled(allowed[name]);
    for (const [anchor, button] of this.anchorButtons)
      button.setDown(anchor === this.anchor).setEnabled(mayMove);
    this.lockButton.setEnabled(mayResize);
  }

  updateCompositionElement(): void {
    const element = this.editor.getSelectedElement();
    if (!element) return;
    const current = this.getValues(element);
    const values = { ...current };
    for (const [name, field] of this.fields) {
      const typed = nuvel.string.parseNumber(field.getValue());
      // A field that wasn't touched keeps the digits that it doesn't show.
      if (Number.isFinite(typed) && field.getValue() !== format(current[name]))
        values[name] = typed;
    }
    if (this.lockButton.isDown()) {
      if (values.width !== current.width)
        values.height = (values.width * current.height) / current.width;
      else if (values.height !== current.height)
        values.width = (values.height * current.width) / current.height;
    }
    if (!nuvel.equals(values, current)) {
      const { x, y, width, height } = values;
      const rotation = nuvel.math.toRadians(values.angle);
      const way = this.getWayToCentre(width, height, rotation);
      this.editor.doCommand(
        new SetupElementCommand(
          this.editor,
          element,
          x + way.x,
          y + way.y,
          width,
          height,
          rotation,
        ),
      );
    }
    this.updateState();
  }
}
