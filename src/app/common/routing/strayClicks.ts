/** Changes when another screen opens, or a dialog opens or closes. */
function describeScene(): string {
  const dialogs = document.querySelectorAll(
    ".ngdialog:not(.ngdialog-closing), .nuvel-ui-modal-layer",
  );
  return `${location.hash} ${dialogs.length}`;
}

/** Buttons inside an element with `data-single-click` take a double click for one: it would act twice, or unseen. */
function isRefused({ detail, target }: MouseEvent): boolean {
  return detail === 2 && target instanceof Element && !!target.closest("[data-single-click]");
}

/** Pixels between the two taps of one finger. Browsers count taps as a double click from much further apart. */
const DOUBLE_TAP_DISTANCE = 40;

let firstClick = { scene: "", x: 0, y: 0 };

/**
 * The first click of a double click may bring something else under the pointer: the next step's "Continue", or the
 * layer that closes the dialog again. The customer has not seen that yet, so the second click is not for it.
 */
function dropStrayClick(event: MouseEvent): void {
  const { clientX: x, clientY: y } = event;
  if (event.detail === 1 && event.type === "mousedown") {
    firstClick = { scene: describeScene(), x, y };
  }
  if (event.detail < 2) return;
  // Who aims at another place has seen what is there.
  if (Math.hypot(x - firstClick.x, y - firstClick.y) > DOUBLE_TAP_DISTANCE) return;
  if (firstClick.scene === describeScene() && !isRefused(event)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

// The second press would also select the text under the pointer.
for (const type of ["mousedown", "click"] as const) addEventListener(type, dropStrayClick, true);
