declare global {
  interface Window {
    /** What the page has asked of the desktop container that the test stands for: a name, then its arguments. */
    containerCalls: unknown[][];
  }
}

/** Runs in the page before its scripts, as a desktop container does. Its crash reporting is out of order. */
export function offerNativeObjects(runtime: string): void {
  window.containerCalls = [];
  const noted =
    (name: string) =>
    (...values: unknown[]) =>
      window.containerCalls.push([name, ...values]);

  Object.assign(window, {
    [runtime === "osx" ? "_osx" : "_win32"]: {
      general: { log: noted("log"), webViewDidInit: noted("webViewDidInit") },
      notifications: { registerCallback() {} },
    },
    hockeyapp: {
      loginMode: { ANONYMOUS: 0, EMAIL: 2 },
      start(_onSuccess: unknown, _onError: unknown, ...settings: unknown[]) {
        noted("startCrashReporting")(...settings);
        throw new Error("No service");
      },
    },
  });
}

/** Runs in the page, in place of the container's bridge script. */
export function addRuntime(id: string): void {
  // Start-up waits for its default font, which containers bring along.
  nuvel.fontRegistry.registerWebFont("Roboto", "");
  const projects = {
    releasePictures: async (projectId: string) =>
      window.containerCalls.push(["releasePictures", projectId]),
  };
  qem.runtime.Runtime.RUNTIMES[id] = Object.assign(new qem.runtime.BrowserRuntime(), {
    getId: () => id,
    getOfflineProjectService: () => projects,
  });
}
