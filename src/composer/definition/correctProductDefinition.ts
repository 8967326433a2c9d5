import { isRecord } from "@/zirca/object";
import { isSimpleBookDefinition } from "../composition/simpleBookDefinition";
import { optionMappingToExpression } from "./mappingsToExpressions";
import { isOptionMapping } from "./optionMappings";
import { isCanvasDefinition, type ProductDefinition } from "./productDefinition";

/** In this order, so that "printSize" wins over "pageSize". */
const RENAMED_BOOK_KEYS = [
  ["pageSize", "size"],
  ["coverThickness", "cover.thickness"],
  ["coverSize", "cover.size"],
  ["pageBleedSize", "bleedSize"],
  ["coverBleedSize", "cover.bleedSize"],
  ["spineSize", "spine.size"],
  ["spineOrientation", "spine.orientation"],
  ["printSize", "size"],
] as const;

/** Migrates the older forms in a definition, in place and with a warning for each. */
export function correctProductDefinition(definition: ProductDefinition): ProductDefinition {
  if (definition.template === "sized-simple") {
    definition.template = "simple";
    console.warn(
      "Deprecated template type found and automatically corrected. Please change type from 'sized-simple' to 'simple': ",
      definition,
    );
  }
  correctSizeComponents(definition);
  if (isCanvasDefinition(definition) && isRecord(definition.multiPanel))
    correctSizeComponents(definition.multiPanel);
  if (isSimpleBookDefinition(definition)) correctBookKeys(definition);
  if (convertOptionMappings(definition)) {
    console.warn("Deprecated option mappings found and automatically converted to expressions");
  }
  return definition;
}

function correctSizeComponents(record: Record<string, unknown>): void {
  for (const value of Object.values(record)) {
    if (!isRecord(value) || value.type !== "size" || !("index" in value)) continue;
    value.type = "size-component";
    console.warn(
      "Deprecated size component option found and automatically corrected. Please change type from 'size' to 'size-component': ",
      value,
    );
  }
}

function correctBookKeys(definition: ProductDefinition): void {
  for (const [oldKey, path] of RENAMED_BOOK_KEYS) {
    if (definition[oldKey] == null || !place(definition, path, definition[oldKey])) continue;
    delete definition[oldKey];
    console.warn(
      `Deprecated '${oldKey}' found in book definition and automatically corrected. Please use '${path}' instead`,
    );
  }
  if (definition.designableBackCover != null) {
    delete definition.designableBackCover;
    console.warn(
      "Deprecated and unused 'designableBackCover' found in book definition and automatically removed.",
    );
  }
}

/** Returns false, and changes nothing, when something other than a record is in the way. */
function place(record: Record<string, unknown>, path: string, value: unknown): boolean {
  const [key, innerKey] = path.split(".");
  if (innerKey === undefined) {
    record[key] = value;
    return true;
  }
  record[key] ??= {};
  const inner = record[key];
  return isRecord(inner) && place(inner, innerKey, value);
}

/** Returns whether there was one. Lists are not entered. */
function convertOptionMappings(record: Record<string, unknown>): boolean {
  let hasConverted = false;
  for (const [key, value] of Object.entries(record)) {
    if (!isRecord(value)) continue;
    const expression = isOptionMapping(value) && optionMappingToExpression(value);
    if (expression) record[key] = expression;
    if (expression || convertOptionMappings(value)) hasConverted = true;
  }
  return hasConverted;
}
