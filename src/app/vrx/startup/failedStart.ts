const className = "start-failed";

/** Has the page say, in place of its loader, that the application did not start, and offer another try. */
export function showFailedStart(): void {
  document.documentElement.classList.add(className);
}

export function hideFailedStart(): void {
  document.documentElement.classList.remove(className);
}
