/*
 * Finds the template object for an id. The objects are created once, when the module loads, and
 * every caller gets the same ones, so they must not hold the state of a single project. An unknown
 * id throws.
 */
import { IllegalArgumentError } from "@/zirca/errors";
import { CanvasTemplate } from "./CanvasTemplate";
import type { ProductTemplate } from "./ProductTemplate";
import { SimpleBookTemplate } from "./SimpleBookTemplate";
import { SimpleProductTemplate } from "./SimpleProductTemplate";

const templates = new Map<string, ProductTemplate>([
  ["simple", new SimpleProductTemplate()],
  ["simplebook", new SimpleBookTemplate()],
  ["book", new SimpleBookTemplate()],
  ["canvas", new CanvasTemplate()],
]);

export function getProductTemplate(id: string): ProductTemplate {
  const template = templates.get(id);
  if (!template) throw new IllegalArgumentError(`Product template not found: ${id}`);
  return template;
}

/**
 * The list is a new array, but holds the shared objects; `SimpleBookTemplate` occurs twice, once
 * for each of its ids.
 */
export function getProductTemplates(): ProductTemplate[] {
  return [...templates.values()];
}
