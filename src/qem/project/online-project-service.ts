import { IllegalArgumentError } from "@/nuvel/core/errors";
import { loadImage } from "@/nuvel/core/html";
import { register } from "@/nuvel/core/registry";
import type { CartItem } from "../cart/items";
import { get } from "../core/ajax";
import type { Composition, Page } from "../core/composition-model";
import type { ContainerRuntime } from "../core/container-runtime";
import { paths } from "../core/paths";
import {
  PROGRESS_DONE,
  PROGRESS_INDETERMINATE,
  PROGRESS_NONE,
  type ProgressCallback,
} from "../core/progress";
import { isNotFound } from "../core/server-errors";
import { getAbsoluteUrl } from "../core/urls";
import { pictureService } from "../io/picture-service";
import { Notification } from "../notification/notification";
import type { ProjectDescriptorRecord, ProjectResourcesRecord } from "../records/projects";
import { resources } from "../resources/loader";
import { Project, type ProjectRecord } from "./project";
import { ProjectDescriptor } from "./project-descriptor";
import { ProjectService, ProjectServiceType } from "./project-service";
import { type ProjectCreateRequest, ProjectUpload } from "./project-upload";
import { deleteProject, describeProject, renameProject } from "./server-projects";

const getId = (projectOrId: Project | string) =>
  projectOrId instanceof Project ? projectOrId.getId() : projectOrId;

/** The projects that a user has on the platform server. */
export class OnlineProjectService extends ProjectService {
  static {
    register(this, "qem.project.OnlineProjectService");
  }

  constructor(runtime: ContainerRuntime) {
    super(runtime, ProjectServiceType.ONLINE);
  }

  override loadProjectDescriptors(): Promise<ProjectDescriptor[]> {
    return get(paths.projects.projects, {
      map: (records: readonly ProjectDescriptorRecord[]) => ProjectDescriptor.fromObjects(records),
    });
  }

  override async loadProject(
    id: string,
    onProgress: ProgressCallback = () => {},
  ): Promise<Project> {
    onProgress(PROGRESS_INDETERMINATE);
    const project = await Project.read(await get<ProjectRecord>(paths.projects.project(id)), this);
    // It may have been saved out of a cart with several copies, whose ids mean nothing any more.
    const item = project.getCartItem();
    item.setId(0);
    item.setQuantity(1);
    this.onProjectLoaded().trigger({ project, transformations: [] });
    onProgress(PROGRESS_DONE);
    return project;
  }

  override loadProjectRaw(id: string): Promise<string> {
    return get<string>(paths.projects.project(id), { dataType: "text" });
  }

  override async findProjectUri(projectOrId: Project | string): Promise<string> {
    return getAbsoluteUrl(paths.projects.project(getId(projectOrId)));
  }

  override createProjectFromCartItem(
    name: string,
    description: string,
    cartItem: CartItem,
    save = true,
  ): ProjectUpload {
    if (!save) {
      throw new IllegalArgumentError(
        "The Online Project Service doesn't allow creation of projects that are not saved immediately afterwards.",
      );
    }
    return this.upload({ name, description, cartItem, service: this });
  }

  override saveProject(project: Project): ProjectUpload {
    return this.upload(project);
  }

  private upload(source: Project | ProjectCreateRequest): ProjectUpload {
    const upload = Notification.createUploadNotification(new ProjectUpload(source));
    upload.then(
      (project) => this.onProjectSaved().trigger(project),
      () => undefined,
    );
    return upload;
  }

  override async deleteProject(projectOrId: Project | string): Promise<void> {
    const id = getId(projectOrId);
    await deleteProject(id);
    this.onProjectDeleted().trigger(id);
  }

  override async updateProjectName(
    projectOrId: Project | string,
    name: string,
    onProgress: ProgressCallback = () => {},
  ): Promise<void> {
    onProgress(PROGRESS_INDETERMINATE);
    await renameProject(getId(projectOrId), name);
    if (projectOrId instanceof Project) projectOrId.getDescriptor().setName(name);
    this.onProjectsUpdated().trigger(null);
    onProgress(PROGRESS_DONE);
  }

  override async updateProjectDescription(
    projectOrId: Project | string,
    description: string,
    onProgress: ProgressCallback = () => {},
  ): Promise<void> {
    console.log("Updating description", description);
    onProgress(PROGRESS_NONE);
    onProgress(PROGRESS_INDETERMINATE);
    await describeProject(getId(projectOrId), description);
    if (projectOrId instanceof Project) projectOrId.setDescription(description);
    this.onProjectsUpdated().trigger(null);
    onProgress(PROGRESS_DONE);
  }

  override async findPreviewImageUrl(descriptor: ProjectDescriptor): Promise<string> {
    const path = paths.projects.preview(descriptor.getId());
    // A project that was saved again has another picture.
    const url = `${getAbsoluteUrl(path)}?modified=${descriptor.getLastModified()}`;
    await loadImage(new Image(), url);
    return url;
  }

  /** The server has the pictures under their own ids. */
  override getPages(composition: Composition): readonly Page[] {
    return composition.getPages();
  }

  validateServerPictures(ids: readonly string[]): Promise<Readonly<Record<string, string>>> {
    return pictureService.findMissingPictures(ids);
  }

  override async hasElementErrors(project: Project): Promise<boolean> {
    const composition = await project.loadComposition();
    if (!composition) return false;
    const pictures = composition.getPictures().filter((picture) => !picture.isLocal());
    const invalid = await this.validateServerPictures(pictures.map((picture) => picture.getId()));
    return composition.updateUnloadablePictureElements(Object.keys(invalid));
  }

  /** Asks without loading the design. */
  async areResourcesMissingByDescriptor(descriptor: ProjectDescriptor): Promise<boolean> {
    const path = paths.projects.resources(descriptor.getId());
    const used = await get<ProjectResourcesRecord>(path);
    try {
      await Promise.all([
        ...used.backgroundUris.map((uri) => resources.loadBackground(uri)),
        ...used.clipartUris.map((uri) => resources.loadClipart(uri)),
        ...used.decoEffectGroupIds.map((id) => resources.loadDecoEffectGroup(id)),
      ]);
      return false;
    } catch (error) {
      // Customers read that it is no longer offered, which only the server's own answer can tell.
      if (!isNotFound(error)) throw error;
      console.warn(`Resources of the project ${descriptor.getId()} are missing:`, error);
      return true;
    }
  }
}
