import type { VistrelXApp } from "./VistrelXApp";

/** The web edition's page lies elsewhere, so its assets come from the platform server. */
export function vrxAssetUrl(app: Pick<VistrelXApp, "platform">, url: string): string {
  return app.platform === "lumora" ? qem.getAbsoluteUrl(`/qem/vrxData/${url}`) : url;
}
