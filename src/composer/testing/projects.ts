import type { Picture } from "@/picture/Picture";
import { TransactionManager } from "@/zirca/undo/TransactionManager";
import type { Page } from "../composition/Page";
import type { PictureElement } from "../composition/PictureElement";
import type { Options } from "../definition/optionMappings";
import { ProjectSettings } from "../definition/ProjectSettings";
import type { ProductDefinition } from "../definition/productDefinition";
import { Project } from "../project/Project";
import { createPicture } from "./designs";

/** A lay-flat book of 200 by 150 mm that lays itself out, with the options "pages" and "cover". */
export const bookDefinition = (): ProductDefinition => ({
  template: "book",
  size: "200x150",
  bleedSize: 3,
  merged: true,
  pages: { $eval: "+option('pages', '4')" },
  cover: { type: { $eval: "option('cover', 'designable')" } },
  pageLayoutProviders: [{ type: "single" }, { type: "double" }],
});

export function createProject(definition = bookDefinition(), options: Options = {}): Project {
  return Project.create(definition, new ProjectSettings(options, "fr-FR"));
}

/** Starts the project's history; each commit is a step of its own. */
export function recordHistory(project: Project): TransactionManager {
  const history = new TransactionManager();
  history.setMergeThreshold(0);
  project.setTransactionManager(history);
  return history;
}

/** A picture that tests know by its id. */
export function photo(id: string, width = 3000, height = 2000): Picture {
  return createPicture(width, height, id);
}

/** Adds an element for each, without laying out the page. Null gives an empty one. */
export function addPhotos(page: Page, ...pictures: (Picture | null)[]): PictureElement[] {
  return page.withoutLayouting(() =>
    pictures.map((picture) => page.addPictureElement().setPicture(picture)),
  );
}
