import type { VistrelXApp } from "../vrx/VistrelXApp";

/** Where designs and local data come from: the device's own offline data, the cloud, or the platform server. */
export async function locateLocalData(app: VistrelXApp): Promise<void> {
  const runtime = qem.runtime.Runtime.get(app.runtime);
  const { localBaseUrl } = app.preferences.qem;
  qem.setLocalBaseUrl(
    (await runtime.isOfflineDataDisabled())
      ? null
      : localBaseUrl
        ? app.addTrailingSlash(localBaseUrl)
        : await runtime.getQemLocalBaseUrl(),
  );
}

export async function locateCloudResources(): Promise<void> {
  try {
    const configuration = await qem.get(qem.core.paths.session.cloudResources);
    if (!qem.resources.cloudResourceConfiguration.initialize(configuration)) {
      console.debug(
        `Failed to initialize the router with the cloud configuration. Falling back to QEM resources. Configuration: ${JSON.stringify(configuration)}`,
      );
    }
  } catch {
    console.debug("Failed to get the cloud configuration. Falling back to QEM resources.");
  }
}

/** The macOS container sends requests to the server through a proxy of its own. */
export function serverBaseUrl(app: VistrelXApp, proxyUrl?: string): string {
  const baseUrl = app.addTrailingSlash(app.preferences.qem.baseUrl);
  return proxyUrl ? proxyUrl + baseUrl.replace(/^https?:\/\//, "") : baseUrl;
}
