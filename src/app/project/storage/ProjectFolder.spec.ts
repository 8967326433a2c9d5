import { expect, it } from "vitest";
import { addPhotos, createProject } from "@/composer/testing/projects";
import type { StorageService } from "@/load-save/StorageService";
import { ContainerPicture } from "@/picture/ContainerPicture";
import { Html5Picture } from "@/picture/Html5Picture";
import { createImageFile } from "@/picture/testing/imageFiles";
import { stub } from "../../testing/stub";
import { ProjectFolder } from "./ProjectFolder";

it("keeps the sides of an upright photo that is stored on its side", async () => {
  const composition = createProject().getComposition();
  const photo = await Html5Picture.create(await createImageFile("image/jpeg", 80, 60, 6));
  const [element] = addPhotos(composition.getPage(0), photo);
  const storage = stub<StorageService>({ save: async (path) => `/${path}` });
  await new ProjectFolder(storage, "http://device/", "1").savePictures(composition);
  const stored = element.getPicture();
  expect(stored).toBeInstanceOf(ContainerPicture);
  expect([stored?.getWidth(), stored?.getHeight()]).toEqual([60, 80]);
});
