/**
 * Resolves once the page has nothing to do. Safari has no idle callbacks; a turn of its own at least lets the page
 * answer in between.
 */
export function idle(): Promise<unknown> {
  return new Promise((resolve) => {
    if ("requestIdleCallback" in window) requestIdleCallback(resolve, { timeout: 5000 });
    else setTimeout(resolve, 50);
  });
}
