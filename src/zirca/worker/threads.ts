export function hasWorker(): boolean {
  return typeof Worker !== "undefined";
}

/** Whether this code runs in a worker. */
export function isWorkerThread(): boolean {
  return "WorkerGlobalScope" in globalThis;
}

export function isMainThread(): boolean {
  return !isWorkerThread();
}
