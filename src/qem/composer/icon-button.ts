import "./icon-button.css";

/** A button that shows an icon alone. As part of the page it shows at once, where style sheets load theirs first. */
export function createIconButton(
  icon: string,
  classes: string,
  name: string,
  button = new nuvel.ui.Button(),
): nuvel.ui.Button {
  button.element.insertAdjacentHTML("afterbegin", icon);
  button.element.ariaLabel = name;
  return button.addClass(`qem-composer-icon-button ${classes}`).setToolTip(name);
}
