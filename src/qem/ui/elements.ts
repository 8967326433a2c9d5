/** A plain component on a new element. Its text is never read as markup. */
export function createComponent(tag: string, className = "", text = ""): nuvel.ui.Component {
  const element = document.createElement(tag);
  if (className) element.className = className;
  element.textContent = text;
  return new nuvel.ui.Component(element);
}

export function setBackgroundImage(component: nuvel.ui.Component, url: string): void {
  component.element.style.backgroundImage = `url(${JSON.stringify(url)})`;
}

/** A turn later, so that a transition of the style sheet starts with the new content in place. */
export function endLoading(component: nuvel.ui.Component): void {
  setTimeout(() => component.isDestroyed() || component.removeClass("loading"));
}

/** Lets the image take the place in its holder that the area leaves it, whole and centred. */
export function fitImage(
  image: nuvel.ui.Image,
  size: nuvel.Dimension,
  area: nuvel.Dimension,
): nuvel.ui.Image {
  image.element.alt = "";
  image.element.style.position = "absolute";
  return image.setOuterBounds(size.contain(area));
}

export function getNaturalSize({ element }: nuvel.ui.Image): nuvel.Dimension {
  return new nuvel.Dimension(element.naturalWidth, element.naturalHeight);
}
