import "./icon-button.css";

/** A button whose classes choose its icon. */
export function createIconButton(
  classes: string,
  name: string,
  button = new nuvel.ui.Button(),
): nuvel.ui.Button {
  button.element.ariaLabel = name;
  return button.addClass(`qem-composer-icon-button ${classes}`).setToolTip(name);
}
