/** Changes when another screen opens, or a dialog opens or closes. */
const describeScene = () => `${location.hash} ${nuvel.ui.layers.getModalLayers().length}`;

/** Buttons inside an element with `data-single-click` take a double click for one: it would act twice, or unseen. */
function isRefused({ detail, target }: MouseEvent): boolean {
  return detail === 2 && target instanceof Element && !!target.closest("[data-single-click]");
}

/** Between the two taps of one finger. Browsers count taps as a double click from much further apart, or not at all. */
const DOUBLE_TAP = { pixels: 40, milliseconds: 500 };

/** The first of the presses that have followed each other in one place. */
let first = { scene: "", x: 0, y: 0 };
let lastPress = Number.NEGATIVE_INFINITY;
let isSecondTap = false;

const isAtFirst = ({ clientX, clientY }: MouseEvent) =>
  Math.hypot(clientX - first.x, clientY - first.y) <= DOUBLE_TAP.pixels;

/** Not with the click: buttons that answer to the finger itself let none follow. */
function notePress(event: PointerEvent): void {
  const isRepeated = isAtFirst(event) && event.timeStamp - lastPress < DOUBLE_TAP.milliseconds;
  lastPress = event.timeStamp;
  isSecondTap = isRepeated && event.pointerType === "touch";
  if (!isRepeated) first = { scene: describeScene(), x: event.clientX, y: event.clientY };
}

/**
 * The first click of a double click may bring something else under the pointer: the next step's "Continue", or the
 * layer that closes the dialog again. The customer has not seen that yet, so the second click is not for it.
 */
function dropStrayClick(event: MouseEvent): void {
  const isSecond = event.detail > 1 || (event.detail === 1 && isSecondTap);
  // A customer who aims at another place has seen what is there.
  if (!isSecond || !isAtFirst(event)) return;
  if (first.scene === describeScene() && !isRefused(event)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

addEventListener("pointerdown", notePress, true);
// The second press would also select the text under the pointer.
for (const type of ["mousedown", "click"] as const) addEventListener(type, dropStrayClick, true);
