import { Injectable, inject } from "@angular/core";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import type { ProjectInfo } from "@/load-save/ProjectInfo";
import { ProjectServiceProxy } from "../ProjectServiceProxy";
import { TenzoOfflineStorageService } from "./TenzoOfflineStorageService";

type Descriptor = qem.project.ProjectDescriptor;

/** The newer editors' device store in the shape of a platform project service. */
@Injectable({ providedIn: "root" })
export class TenzoOfflineStorageServiceProxy extends ProjectServiceProxy {
  private readonly store = inject(TenzoOfflineStorageService);
  private readonly projectInfoByProjectDescriptorId = new Map<string, ProjectInfo>();

  constructor() {
    super(qem.project.ProjectService.Type.TENZO_OFFLINE);
  }

  override async loadProjectDescriptors(): Promise<Descriptor[]> {
    const infos = await this.store.getAllProjectInfos();
    // Only now: meanwhile the list on the screen still asks for what it shows.
    this.projectInfoByProjectDescriptorId.clear();
    this.projectDescriptorsById.clear();
    return infos.map((info) => this.cacheProjectInfoAndDescriptor(info));
  }

  override async findPreviewImageUrl(descriptor: Descriptor): Promise<string> {
    const { thumbnailDataUrl } = this.getProjectInfoByProjectDescriptorId(descriptor.getId());
    if (!thumbnailDataUrl) throw new Error("thumbnailDataUrl is not present in ProjectInfo");
    return thumbnailDataUrl;
  }

  async loadOfflineProject(descriptor: Descriptor): Promise<CompositionCartItem> {
    const info = this.getProjectInfoByProjectDescriptorId(descriptor.getId());
    const item = await this.store.loadProject(info);
    this.attach(item, descriptor);
    return item;
  }

  override async deleteProject(id: string): Promise<Descriptor> {
    const info = this.getProjectInfoByProjectDescriptorId(id);
    await this.store.deleteProject(info.id);
    return this.toProjectDescriptor(info);
  }

  override async updateProjectName(id: string, name: string): Promise<void> {
    const info = this.getProjectInfoByProjectDescriptorId(id);
    this.projectInfoByProjectDescriptorId.set(id, await this.store.renameProject(info, name));
    this.getProjectDescriptorById(id).setName(name);
  }

  /** These projects have none. */
  override async updateProjectDescription(): Promise<void> {}

  async saveNewProject(item: CompositionCartItem, title: string, overwrite: boolean) {
    const info = await this.store.saveNewProject(item, title, overwrite);
    this.attach(item, this.cacheProjectInfoAndDescriptor(info));
    return true;
  }

  async updateProject(item: CompositionCartItem) {
    this.attach(item, this.cacheProjectInfoAndDescriptor(await this.store.updateProject(item)));
    return true;
  }

  getProjectInfoByProjectDescriptorId(id: string): ProjectInfo {
    const info = this.projectInfoByProjectDescriptorId.get(id);
    if (!info) throw new Error(`Could not find ProjectInfo by ProjectDescriptor's ID ${id}`);
    return info;
  }

  private attach(item: CompositionCartItem, descriptor: Descriptor): void {
    item.setStorageProject(new qem.project.Project(this, descriptor, item));
  }

  private cacheProjectInfoAndDescriptor(info: ProjectInfo): Descriptor {
    const descriptor = this.toProjectDescriptor(info);
    this.projectInfoByProjectDescriptorId.set(info.id, info);
    this.projectDescriptorsById.set(info.id, descriptor);
    return descriptor;
  }

  private toProjectDescriptor(info: ProjectInfo): Descriptor {
    const descriptor = new qem.project.ProjectDescriptor(
      info.id,
      info.title,
      "",
      info.productId,
      info.productGroupId,
      true,
      false,
      info.productOptions ?? {},
      info.lastModified,
    );
    descriptor.setProjectServiceType(this.getType());
    return descriptor;
  }
}
