import { message } from "../core/text/messages";
import { Toast, toast } from "../ui/popup/toast";

const MAX_NAMES = 4;
/** Milliseconds: there are names to read. */
const DURATION = 8000;

/** Many names would cover a phone's screen, so only the first ones are given. */
export function listNames(names: readonly string[]): string {
  const shown = names.slice(0, MAX_NAMES).join(", ");
  const rest = names.length - MAX_NAMES;
  return rest > 0 ? message("nuvel.io.moreFiles", shown, rest) : shown;
}

function reportFailure(text: string): void {
  toast(text, DURATION).addClass("failure");
}

/** Tells the user which photos are too large or of another kind than JPEG and PNG. */
export function reportRefusedFiles(names: readonly string[], megabytes: number): void {
  if (names.length > 0) {
    reportFailure(message("nuvel.io.refusedPhotos", listNames(names), megabytes));
  }
}

export function reportUnreadableFiles(names: readonly string[]): void {
  if (names.length > 0) {
    reportFailure(message("nuvel.io.unreadableFiles", listNames(names)));
  }
}

let damageWarning: Toast | null = null;
let damagedNames: readonly string[] = [];

/** Damage shows one photo at a time: until their toast has gone, all of them share it. */
export function reportDamagedFile(name: string): void {
  if (!damageWarning) {
    damageWarning = new Toast().setDuration(DURATION);
    damageWarning.on("hide", () => {
      damagedNames = [];
    });
  }
  damagedNames = [...new Set([...damagedNames, name])];
  damageWarning
    .setText(message("nuvel.io.thumbnailLoadingWarning", listNames(damagedNames)))
    .show();
}
