import { signal } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import { expect, it } from "vitest";
import type { Composition } from "@/composer/composition/Composition";
import { addPicture, createPicture, createSheet } from "@/composer/testing/designs";
import type { Picture } from "@/picture/Picture";
import { findAll } from "@/vrx-ui/testing/driver";
import { renderWidgets } from "../../shared/testing/widgets";
import { configureApp } from "../../testing/application";
import { stub } from "../../testing/stub";
import { Composer3Service } from "../core/Composer3Service";
import { PictureManagerComponent } from "./PictureManagerComponent";

function show(...names: string[]) {
  configureApp();
  const page = createSheet();
  for (const name of names) addPicture(page, [100, 50, 40, 30], createPicture(400, 300, name));
  const composition = page.getComposition();
  const composer3 = stub<Composer3Service>({
    composition: new BehaviorSubject<Composition | null>(composition),
    compositionSnapshot: composition,
    arrivingPictures: signal<readonly Picture[]>([]),
  });
  renderWidgets(PictureManagerComponent, {
    providers: [{ provide: Composer3Service, useValue: composer3 }],
  });
  return composer3;
}

it("shows the first of many pictures at once, and the others soon", async () => {
  show(...Array.from({ length: 70 }, (_, index) => `photo ${index}`));
  const countTiles = () => findAll("picture-view").length;
  expect(countTiles()).toBeGreaterThan(0);
  expect(countTiles()).toBeLessThan(70);
  await expect.poll(countTiles).toBe(70);
});

it("shows chosen photos before the others of the design as soon as they are read", async () => {
  const { arrivingPictures } = show("beach");
  arrivingPictures.set(["boat", "gull"].map((name) => createPicture(400, 300, name)));
  const names = () => findAll("picture-view .preview").map((tile) => tile.ariaLabel);
  await expect.poll(names).toEqual(["gull", "boat", "beach"]);
});
