import { afterEach, beforeAll, describe, expect, it, vi } from "vitest";
import { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import { Dimension } from "@/nuvel/core/geometry";
import { URLPicture } from "@/nuvel/io/files";
import { createJpeg } from "@/nuvel/io/testing/jpeg";
import { CompositionCartItem } from "../cart/items";
import { NetworkError } from "../core/server-errors";
import { fileSystem, HybridPicture } from "../io";
import { portfolio } from "../portfolio/portfolio";
import { ProductTag } from "../records/catalogue";
import "../runtime/browser-runtime";
import { Runtime } from "../core/runtime";
import { createDesign } from "../testing/designs";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { userService } from "../user/user-service";
import { ProjectError } from "./errors";
import { database, IndexedDbProjectService } from "./indexed-db-project-service";
import { OnlineProjectService } from "./online-project-service";
import { Project, type ProjectRecord } from "./project";
import { ProjectDescriptor } from "./project-descriptor";
import { type ProjectExport, ProjectService, ProjectServiceType } from "./project-service";

useShop();

let service: OnlineProjectService;

beforeAll(async () => {
  service = new OnlineProjectService(Runtime.get());
  await new Promise<void>((resolve, reject) => fileSystem.init(resolve, reject));
  await new Promise((resolve, reject) =>
    userService.login("marie.durand@example.org", "photos-de-marie", resolve, reject),
  );
  await portfolio.load();
});

afterEach(async () => {
  vi.restoreAllMocks();
  await clearFaults();
});

const findProduct = () =>
  portfolio
    .getProductsByTag(ProductTag.COMPOSITION_PRODUCT)
    .find((product) => !product.hasTag(ProductTag.TENZO_PRODUCT))!;

async function createItem(): Promise<CompositionCartItem> {
  const jpeg = await createJpeg(60, 40, (context) => context.strokeRect(5, 5, 40, 20));
  const photo = await fileSystem.createPicture(new File([jpeg], "a.jpg", { type: jpeg.type }));
  return new CompositionCartItem(7, findProduct(), 2, null, createDesign([photo]), {
    theme: "sea",
  });
}

describe("a project on the server", () => {
  it("is saved, listed, reopened as it was, and deleted", async () => {
    const item = await createItem();
    const saved = vi.fn();
    service.onProjectSaved().add(saved);
    const project = await service.createProjectFromCartItem("Summer", "By the sea", item);
    expect(saved).toHaveBeenCalledWith(project);
    expect(item.getStorageProject()).toBe(project);

    const [listed] = await service.findProjects();
    expect(listed?.toObject()).toEqual(project.getDescriptor().toObject());
    expect(listed?.getProjectServiceType()).toBe(ProjectServiceType.ONLINE);
    expect(await service.findPreviewImageUrl(listed!)).toContain("/preview");

    const reopened = await service.loadProject(project.getId());
    // One copy, though it was saved out of a cart with two.
    const content = { ...item.toObject(), id: 0, quantity: 1, thumbnailDataUrl: expect.anything() };
    expect(reopened.getCartItem().toObject()).toEqual(content);
    expect(reopened.getCompositionCartItem()?.getProjectName()).toBe("Summer");

    reopened.getCompositionCartItem()!.getCompositionMetaInfo()["theme"] = "snow";
    await service.saveProject(reopened);
    await service.updateProjectName(reopened, "Winter");
    await service.updateProjectDescription(reopened.getId(), "");
    const again = await service.loadProject(project.getId());
    expect([again.getName(), again.getDescription()]).toEqual(["Winter", ""]);
    expect(again.getCompositionCartItem()?.getCompositionMetaInfo()).toEqual({ theme: "snow" });
    expect(await service.loadProjectDescriptors()).toHaveLength(1);

    await service.deleteProject(again);
    expect(await service.loadProjectDescriptors()).toEqual([]);
  });

  it("keeps all pixels of its photos, for a larger format", async () => {
    const jpeg = await createJpeg(1200, 800, (context) => context.strokeRect(5, 5, 400, 200));
    const photo = await fileSystem.createPicture(new File([jpeg], "a.jpg", { type: jpeg.type }));
    const design = createDesign([photo], new Dimension(40, 40));
    const item = new CompositionCartItem(0, findProduct(), 1, null, design);
    const project = await service.createProjectFromCartItem("Small", "", item);
    const reopened = await service.loadProject(project.getId());
    const [saved] = reopened.getCartItem().getPictures();
    expect(saved!.getDimension()).toEqual(new Dimension(1200, 800));
    await service.deleteProject(reopened);
  });

  it("must be saved at once, and fails with the server's reason", async () => {
    const item = await createItem();
    expect(() => service.createProjectFromCartItem("a", "b", item, false)).toThrow("doesn't allow");
    const body = { error: { type: "NOT_FOUND", message: "Gone" } };
    await addFault({ path: "qem/projects", method: "POST", status: 404, body });
    const upload = service.createProjectFromCartItem("a", "b", item);
    await expect(upload).rejects.toMatchObject({ name: "qem.error.NotFoundError" });
    expect(item.getStorageProject()).toBeNull();
  });

  it("is stored, renamed and deleted once, though an answer is lost", async () => {
    const loseAnswer = (method: string, times = 1) =>
      addFault({ path: "qem/projects", method, drop: "after", times });
    const names = async () =>
      (await service.loadProjectDescriptors()).map((each) => each.getName());
    const item = await createItem();
    await loseAnswer("POST", 0);
    const failed = service.createProjectFromCartItem("Spring", "", item);
    await expect(failed).rejects.toBeInstanceOf(NetworkError);
    await clearFaults();
    const project = await service.createProjectFromCartItem("Summer", "", item);
    expect(await names()).toEqual(["Summer"]);
    await loseAnswer("PUT");
    await service.updateProjectName(project.getId(), "Winter");
    expect(await names()).toEqual(["Winter"]);
    await loseAnswer("DELETE");
    await service.deleteProject(project);
    expect(await names()).toEqual([]);
  });

  it("lacks resources as soon as one of them is gone", async () => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    const project = await service.createProjectFromCartItem("a", "b", await createItem());
    const descriptor = project.getDescriptor();
    expect(await service.areResourcesMissingByDescriptor(descriptor)).toBe(false);
    const use = (name: string) => {
      const used = { backgroundUris: [`qem:/resources/xyz/backgrounds/${name}`], clipartUris: [] };
      const body = { ...used, decoEffectGroupIds: [] };
      return addFault({ path: `qem/projects/${project.getId()}/resources`, status: 200, body });
    };
    await use("gone");
    expect(await service.areResourcesMissingByDescriptor(descriptor)).toBe(true);
    await use("unreachable");
    await addFault({ path: "qem/vrx/resources/xyz", status: 502, body: "Bad Gateway" });
    const question = service.areResourcesMissingByDescriptor(descriptor);
    await expect(question).rejects.toThrow("502");
    await service.deleteProject(project);
  });
});

/** Keeps projects in memory, in the form of a device. */
class DeviceProjectService extends ProjectService {
  readonly files = new Map<string, string>();
  exported: unknown[] = [];
  import: ProjectExport | null = null;

  constructor() {
    super(Runtime.get(), ProjectServiceType.OFFLINE);
  }

  override async loadProjectDescriptors(): Promise<ProjectDescriptor[]> {
    return [...this.files.keys()].map((id) => this.read(id).getDescriptor());
  }

  private read(id: string): Project {
    const text = this.files.get(id);
    if (!text) throw new ProjectError(ProjectError.PROJECT_FILE_NOT_FOUND, `No ${id}`);
    return Project.fromObject(JSON.parse(text) as ProjectRecord, this);
  }

  override loadProject = async (id: string) => this.read(id);
  override loadProjectRaw = async (id: string) => this.files.get(id)!;
  override findProjectUri = async (target: Project | string) =>
    target instanceof Project ? target.getId() : target;
  override findPreviewImageUrl = async () => "";
  override deleteProject = async () => undefined;
  override updateProjectDescription = async () => undefined;
  override readProjectExport = async () => this.import!;

  override async updateProjectName(target: Project | string, name: string): Promise<void> {
    await this.updateSavedProject(
      target,
      (project) => project.getDescriptor().setName(name),
      (project, uri) => this.files.set(uri, JSON.stringify(project.toObject())),
    );
  }

  override saveProject(project: Project) {
    this.files.set(project.getId(), JSON.stringify(project.toObject()));
    return CancelablePromise.resolve(project) as CancelablePromise<Project>;
  }

  override async writeProjectExport(...args: unknown[]): Promise<void> {
    this.exported = args;
  }
}

describe("a project on the device", () => {
  const devicePicture = new URLPicture("device.jpg", new Dimension(300, 200));
  const create = async (name: string) => {
    const device = new DeviceProjectService();
    const design = createDesign([devicePicture]);
    const item = new CompositionCartItem(0, findProduct(), 1, null, design);
    return { device, project: await device.createProjectFromCartItem(name, "", item) };
  };

  it("keeps its pages when it is only renamed", async () => {
    const { device, project } = await create("Summer");
    const { pages } = project.toObject();
    await device.updateProjectName(project.getId(), "Winter");
    const renamed = await device.loadProject(project.getId());
    expect(renamed.getName()).toBe("Winter");
    expect(renamed.toObject().pages).toEqual(pages);
  });

  it("shows the device's pictures, not their copies on the server", async () => {
    const item = await createItem();
    await service.createProjectFromCartItem("a", "", item);
    const [hybrid] = item.getPictures() as [HybridPicture];
    expect(hybrid.isLocal()).toBe(false);
    const [page] = new DeviceProjectService().getPages(item.getComposition()!);
    expect(JSON.stringify(page!.toObject())).toContain("nuvel.io.UploaderPicture");
    expect(item.getPictures()).toEqual([hybrid]);
    const foreign = createDesign([new HybridPicture(devicePicture)]);
    expect(() => new DeviceProjectService().getPages(foreign)).toThrow("without local picture");
  });

  it("leaves with its title and pictures, and comes back with those of this device", async () => {
    const { device, project } = await create("");
    await device.exportProject(project.getId());
    const [title, projectJson, metaJson] = device.exported as string[];
    expect(title).toBe("export");
    expect(JSON.parse(metaJson!)).toMatchObject({ runtime: "browser" });

    const imported = new URLPicture("imported.jpg", new Dimension(300, 200));
    const pictureIdMap = { "device.jpg": "imported.jpg" };
    const read = { filename: "a", projectJson: projectJson!, metaJson: metaJson!, pictureIdMap };
    device.import = { ...read, pictures: [imported] };
    await device.importProject();
    const [, copy] = await device.findProjects();
    expect(copy?.getId()).not.toBe(project.getId());
    expect(device.files.get(copy!.getId())).toContain("imported.jpg");
    device.import = { ...device.import, projectType: "Tenzo" };
    await device.importProject();
    expect(device.files.size).toBe(2);
  });

  it("stays in the list when its product is gone", async () => {
    const { device, project } = await create("Old");
    const record = project.getDescriptor().toObject();
    vi.spyOn(device, "loadProjectDescriptors").mockResolvedValue([
      ProjectDescriptor.fromObject({ ...record, productId: 1, productGroupId: 1 }),
      project.getDescriptor(),
    ]);
    const found = await device.findProjects();
    expect(found.map((descriptor) => descriptor.isAvailable())).toEqual([false, true]);
  });
});

it("keeps a preview in the browser", async () => {
  const project = new Project(service, {} as ProjectDescriptor, await createItem());
  vi.spyOn(project, "getId").mockReturnValue("p1");
  const put = vi.spyOn(database, "putPreviewImage");
  await new IndexedDbProjectService().updatePreviewImage(project);
  expect(put).toHaveBeenCalledWith({
    projectId: "p1",
    mimeType: "image/jpeg",
    base64: expect.stringMatching(/^\/9j\//),
  });
  await expect(put.mock.results[0]?.value).resolves.toBeUndefined();
});
