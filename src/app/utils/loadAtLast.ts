/** Milliseconds. Timers take no more. */
const forever = 2 ** 31 - 1;

/**
 * For what the page can't do without once it shows: asks for it until it has come, whatever the connection does. Who has
 * a customer waiting names the milliseconds after which a failure counts.
 */
export async function loadAtLast(
  load: () => Promise<unknown>,
  longest: number = forever,
): Promise<void> {
  const start = performance.now();
  try {
    await load();
  } catch (error) {
    console.warn("A part of the application is still missing:", error);
    const retry = new Promise((resolve) => {
      nuvel.loadRetry.onRetry().addOnce(resolve);
      nuvel.loadRetry.noteFailure();
    });
    const left = () => longest - (performance.now() - start);
    if (!(await nuvel.waitAtMost(retry, left()))) throw error;
    await loadAtLast(load, left());
  }
}
