import { config } from "@/nuvel/core/config";
import { getOptApplication } from "./application";

/** The platform server's URL, ending in "/". The application sets it at start-up. */
export let baseUrl = "";

/** The URL of the offline data that the container serves; null when the device holds none. */
export let localBaseUrl: string | null = null;

export function setBaseUrl(url: string): void {
  baseUrl = url;
}

export function setLocalBaseUrl(url: string | null): void {
  localBaseUrl = url;
}

/** 0 means that request URLs name no version. */
export function getApiVersion(): number {
  return 0;
}

/** In a browser the application names the server itself as the place of the offline data. */
export function hasOfflineData(): boolean {
  return !!localBaseUrl && localBaseUrl !== baseUrl;
}

/** Without offline data the server answers what would be local. */
export function getBaseUrl(local = false): string {
  return (local && localBaseUrl) || baseUrl;
}

/** For pages and requests of the user's account; operators serve the platform under one secure URL. */
export function getSecureBaseUrl(): string {
  return baseUrl;
}

export function getAbsoluteUrl(
  path: string,
  local = false,
  apiVersion: number | null = null,
): string {
  if (path.startsWith("http")) return path;
  const version = apiVersion ?? getApiVersion();
  return `${getBaseUrl(local)}${version ? `v${version}/` : ""}${path.replace(/^\//, "")}`;
}

/** The server's own URL, where the macOS container has put its proxy before it. */
function getDirectBaseUrl(): string {
  return getOptApplication()?.getOriginalBaseURL?.() ?? baseUrl;
}

function rebase(url: string, from: string, to: string): string {
  return from && url.startsWith(from) ? to + url.slice(from.length) : url;
}

/** From the form that is stored to the one through which this client reaches the server. */
export function proxifyUrl(url: string): string {
  // A proxy may lie below the server's own URL.
  return url.startsWith(baseUrl) ? url : rebase(url, getDirectBaseUrl(), baseUrl);
}

export function deproxifyUrl(url: string): string {
  return rebase(url, baseUrl, getDirectBaseUrl());
}

export function isServerUrl(url: string): boolean {
  const bases = [baseUrl, getSecureBaseUrl(), getDirectBaseUrl()];
  return bases.some((base) => base !== "" && url.startsWith(base));
}

export function getDeviceId(): string {
  return config.getString("qem.device.id", "");
}

export function getPlatformId(): string {
  return config.getString("qem.platform.id", "");
}

/** The edge length, in pixels, asked from the server for a thumbnail of the wanted length. */
export function getThumbnailSize(size: number): number {
  return size;
}
