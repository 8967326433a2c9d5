const className = "start-failed";

/** Has the page say, in place of its loader, that the application did not start, and offer another try. */
export function showFailedStart(): void {
  document.documentElement.classList.add(className);
  document.documentElement.classList.toggle("start-blocked", isStorageBlocked());
}

/** Browsers that are told to block cookies refuse their storage as well. */
function isStorageBlocked(): boolean {
  try {
    return !localStorage || !sessionStorage;
  } catch {
    return true;
  }
}

export function hideFailedStart(): void {
  document.documentElement.classList.remove(className);
}
