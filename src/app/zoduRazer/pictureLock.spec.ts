/*
 * Checks which restrictions lockFirstPicture leaves on one or two photos, by panel option, size
 * and collage mode.
 */
import { expect, it } from "vitest";
import { addPhotos, createProject, photo } from "@/composer/testing/projects";
import { lockFirstPicture } from "./pictureLock";

const FIXED = ["move", "resize", "rotate"];

// Each expected entry is the full restriction list of one element, in order.
it.each([
  ["a picture that fills the page is locked", "1x1", 1, true, false, [[...FIXED, "remove"]]],
  ["in a collage it can still be removed", "1x1", 1, true, true, [FIXED]],
  ["a smaller one is freed", "1x1", 1, false, false, [[]]],
  ["a second picture on a single panel frees both", "1x1", 2, true, false, [[], []]],
  ["on several panels the first stays locked", "2x2", 2, true, true, [FIXED, ["move"]]],
])("%s", (_, zodurazerMultiPanel, count, isMaximized, isCollage, expected) => {
  const project = createProject(
    { template: "simple", printSize: "300x200" },
    { zodurazerMultiPanel },
  );
  const page = project.getComposition().getPage(0).clear();
  const elements = addPhotos(page, ...[photo("first"), photo("second")].slice(0, count));
  if (isMaximized) elements[0].maximize();
  else elements[0].setSize(100, 80);
  // Every element starts with a restriction, so freeing it is visible as an empty list. An
  // untouched element still shows "move", as the second one does on "2x2".
  for (const element of elements) element.restrict("move");

  lockFirstPicture(project, isCollage);
  expect(elements.map((element) => element.getRestrictions())).toEqual(expected);
});
