import "@/qem/testing/late";
import { expect, it, vi } from "vitest";
import { createFrame, createItem, ProductId } from "@/qem/testing/designs";
import { useShop } from "@/qem/testing/shop";
import type { FileArea, Reservations } from "@/qem-native/common/container";
import { NativePicture } from "@/qem-native/common/picture";
import { AbstractNativeProjectService } from "@/qem-native/common/project-service";
import { OSX_PICTURE, OSXPicture, osxFileSystem } from "@/qem-native/osx/file-system";

useShop();
NativePicture.addKind(OSXPicture, OSX_PICTURE, osxFileSystem);

const PHOTO = "sea.jpg";

/** A device whose photo can be taken away, as with a drive that isn't plugged in. */
class DeviceProjects extends AbstractNativeProjectService {
  readonly files = new Map<string, string>();
  hasPhoto = true;

  constructor() {
    super(qem.runtime.Runtime.get());
  }

  protected getFileArea = (): FileArea => ({
    write: async (path, text) => void this.files.set(path, text),
    read: async (path) => this.files.get(path)!,
    exists: async (path) => this.files.has(path),
    remove: async (path) => void this.files.delete(path),
  });

  protected getReservations = (): Reservations => ({
    getInfos: async (_, ids) => ids.map((id) => ({ id, exists: this.hasPhoto })),
    reserve: async () => {},
    release: async () => {},
  });

  async save(name: string): Promise<string> {
    const { item, composition } = await createItem(ProductId.COLLAGE);
    const size = new nuvel.Dimension(300, 200);
    const photo = new OSXPicture(osxFileSystem, PHOTO, PHOTO, "image/jpeg", 1, size, null, 1, 0);
    composition.getPages()[0].addElement(createFrame([50, 50, 30, 20], photo.toHybrid()));
    return (await this.createProjectFromCartItem(name, "", item)).getId();
  }

  readonly list = async () =>
    (await this.loadProjectDescriptors()).map((descriptor) => descriptor.getName());
}

it("a project keeps a photo that is out of reach while it is renamed, and tells of it when opened", async () => {
  const projects = new DeviceProjects();
  const id = await projects.save("Summer");
  projects.hasPhoto = false;
  await projects.updateProjectName(id, "Winter");
  const opened = await projects.loadProject(id);
  expect([opened.getName(), await projects.hasElementErrors(opened)]).toEqual(["Winter", true]);
  expect((await opened.loadComposition())?.getPictures()).toHaveLength(1);
  projects.hasPhoto = true;
  const whole = await projects.loadProject(id);
  expect((await whole.loadComposition())?.getPictures().map((each) => each.getId())).toEqual([
    PHOTO,
  ]);
  expect(await projects.hasElementErrors(whole)).toBe(false);
});

it("projects and their list outlive writes that were cut off; a list whose copy is damaged, too, is kept", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const projects = new DeviceProjects();
  const id = await projects.save("Spring");
  await projects.updateProjectName(id, "Summer");
  const path = projects.indexFile();
  const cutOff = projects.files.get(path)!.slice(0, 20);
  projects.files.set(path, cutOff).set(await projects.findProjectUri(id), cutOff);
  expect(await projects.list()).toEqual(["Summer"]);
  expect((await projects.loadProject(id)).getDescriptor().getId()).toBe(id);
  await projects.save("Winter");
  expect(await projects.list()).toEqual(["Winter", "Summer"]);

  projects.files.set(path, cutOff).set("projects/index.copy.json", "");
  await projects.save("Spring");
  expect(await projects.list()).toEqual(["Spring"]);
  expect([...projects.files.values()]).toContain(cutOff);
});
