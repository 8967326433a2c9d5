const steps = new Map([
  ["ArrowLeft", -1],
  ["ArrowUp", -1],
  ["ArrowRight", 1],
  ["ArrowDown", 1],
]);

/** 1 for an arrow key that leads to the next of a row or column, -1 to the previous, 0 for other keys. */
export function getArrowStep({ key }: KeyboardEvent): number {
  return steps.get(key) ?? 0;
}

/** Keeps a key that a widget has used from the browser and from the screen's shortcuts. */
export function consume(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}

/**
 * Moves the focus round the elements that match inside the element whose listener got the key.
 * Returns the one that has it now, or nothing where the key is not one for moving.
 */
export function moveFocus(
  event: KeyboardEvent,
  selector: string,
  step = getArrowStep(event),
): HTMLElement | undefined {
  if (step === 0) return undefined;
  consume(event);
  const elements = [...(event.currentTarget as Element).querySelectorAll<HTMLElement>(selector)];
  const index = elements.indexOf(event.target as HTMLElement);
  const next =
    index < 0 ? elements.at(Math.min(step, 0)) : elements.at((index + step) % elements.length);
  next?.focus();
  return next;
}
