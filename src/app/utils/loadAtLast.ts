/** For what the page can't do without once it shows: asks for it until it has come, whatever the connection does. */
export async function loadAtLast(load: () => Promise<unknown>): Promise<void> {
  try {
    await load();
  } catch (error) {
    console.warn("A part of the application is still missing:", error);
    await new Promise((resolve) => {
      nuvel.loadRetry.onRetry().addOnce(resolve);
      nuvel.loadRetry.noteFailure();
    });
    await loadAtLast(load);
  }
}
