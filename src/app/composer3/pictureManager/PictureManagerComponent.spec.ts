import { BehaviorSubject } from "rxjs";
import { expect, it } from "vitest";
import type { Composition } from "@/composer/composition/Composition";
import { addPicture, createPicture, createSheet } from "@/composer/testing/designs";
import { findAll } from "@/vrx-ui/testing/driver";
import { renderWidgets } from "../../shared/testing/widgets";
import { configureApp } from "../../testing/application";
import { stub } from "../../testing/stub";
import { Composer3Service } from "../core/Composer3Service";
import { PictureManagerComponent } from "./PictureManagerComponent";

it("shows the first of many pictures at once, and the others soon", async () => {
  configureApp();
  const page = createSheet();
  for (let index = 0; index < 70; index++) {
    addPicture(page, [100, 50, 40, 30], createPicture(400, 300, `photo ${index}`));
  }
  const composition = page.getComposition();
  const composer3 = stub<Composer3Service>({
    composition: new BehaviorSubject<Composition | null>(composition),
    compositionSnapshot: composition,
  });
  renderWidgets(PictureManagerComponent, {
    providers: [{ provide: Composer3Service, useValue: composer3 }],
  });
  const countTiles = () => findAll("picture-view").length;
  expect(countTiles()).toBeGreaterThan(0);
  expect(countTiles()).toBeLessThan(70);
  await expect.poll(countTiles).toBe(70);
});
