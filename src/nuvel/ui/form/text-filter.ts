/** Whether a text may be put into a field beside the rest of what stands there. */
export type TextFilter = (inserted: string, rest: string) => boolean;

/**
 * Refuses text that the filter does not accept, whether typed, pasted or dropped. The keyboards of
 * phones compose their text, which cannot be refused: there the field gets its former value back.
 */
export function filterText(field: HTMLInputElement, accepts: TextFilter): void {
  let restWhileComposing: string | null = null;
  let formerValue: string | null = null;

  const getRest = () => {
    const { value, selectionStart, selectionEnd } = field;
    return value.slice(0, selectionStart ?? 0) + value.slice(selectionEnd ?? 0);
  };
  field.addEventListener("compositionstart", () => {
    restWhileComposing = getRest();
  });
  field.addEventListener("compositionend", () => {
    restWhileComposing = null;
  });
  field.addEventListener("beforeinput", (event) => {
    const inserted = event.data ?? event.dataTransfer?.getData("text/plain") ?? "";
    if (inserted && !accepts(inserted, restWhileComposing ?? getRest())) {
      event.preventDefault();
      formerValue = event.cancelable ? null : field.value;
    }
  });
  field.addEventListener("input", () => {
    if (formerValue !== null) {
      field.value = formerValue;
      formerValue = null;
    }
  });
}
