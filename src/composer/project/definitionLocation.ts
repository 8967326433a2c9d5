/**
 * A stored design names the published place of its definition's files. A device with offline data reads
 * them from its own copy, so the base URI is exchanged on the way in and out.
 */
import { Config } from "@/zirca/Config";
import type { ProductDefinition } from "../definition/productDefinition";

/** What follows the folder of all definitions, in the cloud storage as on the device. */
const PUBLISHED_PATH = /^.*\/(\d+\/composition\/\d+\/.*)$/;

const config = new Config("composer");

function hasLocalCopy(): boolean {
  return qem.getBaseUrl(true) !== qem.getBaseUrl(false);
}

export function pointToLocalFiles(definition: ProductDefinition): void {
  const stored = definition.baseURI;
  if (!hasLocalCopy() || typeof stored !== "string") return;
  const local = stored.replace(qem.getBaseUrl(false), () => qem.getBaseUrl(true));
  const path = PUBLISHED_PATH.exec(local)?.[1];
  definition.origBaseURI = stored;
  definition.baseURI = path ? `${qem.getBaseUrl(true)}qem/productDefinition/${path}` : local;
}

/** Without a cloud storage, the server's own files are the published ones, as in a browser. */
export function pointToPublishedFiles(definition: ProductDefinition): void {
  const local = definition.baseURI;
  if (!hasLocalCopy() || typeof local !== "string") return;
  const storageUrl = config.getString("productDefinitionStorageUrl", null);
  const path = storageUrl && PUBLISHED_PATH.exec(local)?.[1];
  definition.baseURI =
    definition.origBaseURI ??
    (path
      ? `${storageUrl}products/${path}`
      : qem.deproxifyUrl(local.replace(qem.getBaseUrl(true), () => qem.getBaseUrl(false))));
}
