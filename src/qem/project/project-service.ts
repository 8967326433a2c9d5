import { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import {
  IllegalArgumentError,
  IllegalStateError,
  UnsupportedOperationError,
} from "@/nuvel/core/errors";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { register } from "@/nuvel/core/registry";
import { UUID } from "@/nuvel/core/uuid";
import type { Picture } from "@/nuvel/io/files";
import type { CartItem } from "../cart/items";
import type { Composition, Page } from "../core/composition-model";
import type { ContainerRuntime } from "../core/container-runtime";
import { PROGRESS_DONE, PROGRESS_INDETERMINATE, type ProgressCallback } from "../core/progress";
import { HybridPicture } from "../io/hybrid";
import { portfolio } from "../portfolio/portfolio";
import type { ProjectTransformation } from "./errors";
import { Project, type ProjectRecord } from "./project";
import { ProjectDescriptor } from "./project-descriptor";
import { RawProjectAnalyzer } from "./raw-project";

export const ProjectServiceType = {
  /** On the platform server. */
  ONLINE: "ONLINE",
  /** The older editor's projects on the device. */
  OFFLINE: "OFFLINE",
  /** The newer editor's projects on the device. */
  TENZO_OFFLINE: "TENZO_OFFLINE",
  /** Both kinds on the device, for listing alone. */
  HYBRID_OFFLINE: "HYBRID_OFFLINE",
} as const;
export type ProjectServiceType = (typeof ProjectServiceType)[keyof typeof ProjectServiceType];

/** A project that was exported to a file, as the container reads it back. */
export interface ProjectExport {
  readonly filename: string;
  readonly projectJson: string;
  readonly metaJson: string;
  /** Stored picture id to the id that the picture has on this device. */
  readonly pictureIdMap: Readonly<Record<string, string>>;
  readonly pictures: readonly Picture[];
  /** "tenzo" for projects of the newer editors; the older editor's may have none. */
  readonly projectType?: string;
}

export interface LoadedProject {
  readonly project: Project;
  readonly transformations: readonly ProjectTransformation[];
}

type ProjectOrId = Project | string;

/** Keeps saved projects. Each kind of storage answers what it can; the rest raises. */
export abstract class ProjectService {
  static {
    register(this, "qem.project.ProjectService");
  }

  static readonly Type = ProjectServiceType;

  constructor(
    private readonly runtime: ContainerRuntime,
    private readonly type: ProjectServiceType,
  ) {}

  getRuntime(): ContainerRuntime {
    return this.runtime;
  }

  getType(): ProjectServiceType {
    return this.type;
  }

  onProjectSaved(): ListenerList<Project> {
    return listOf(this, "onProjectSaved");
  }

  onProjectDeleted(): ListenerList<string> {
    return listOf(this, "onProjectDeleted");
  }

  onProjectsUpdated(): ListenerList<null> {
    return listOf(this, "onProjectsUpdated");
  }

  onProjectLoaded(): ListenerList<LoadedProject> {
    return listOf(this, "onProjectLoaded");
  }

  abstract loadProjectDescriptors(): Promise<ProjectDescriptor[]>;
  abstract loadProject(id: string, onProgress?: ProgressCallback): Promise<Project>;
  /** `checkErrors` false also keeps designs whose pictures are gone. */
  abstract saveProject(project: Project, checkErrors?: boolean): CancelablePromise<Project>;
  abstract deleteProject(projectOrId: ProjectOrId): Promise<unknown>;
  abstract updateProjectName(
    projectOrId: ProjectOrId,
    name: string,
    onProgress?: ProgressCallback,
  ): Promise<void>;
  abstract updateProjectDescription(
    projectOrId: ProjectOrId,
    description: string,
    onProgress?: ProgressCallback,
  ): Promise<void>;
  /** Rejects when the project has no preview. */
  abstract findPreviewImageUrl(descriptor: ProjectDescriptor): Promise<string>;

  /** The stored text. */
  loadProjectRaw(_id: string, _onProgress?: ProgressCallback): Promise<string> {
    return this.refuse("give out a stored text");
  }

  findProjectUri(_projectOrId: ProjectOrId): Promise<string> {
    return this.refuse("name the place of a project");
  }

  updatePreviewImage(_project: Project): Promise<void> {
    return this.refuse("draw a preview");
  }

  setProjectAvailable(_project: Project): Promise<void> {
    return this.refuse("mark a project");
  }

  setProjectUnavailable(_project: Project): Promise<void> {
    return this.refuse("mark a project");
  }

  /** Keeps the design's pictures for the context. Pictures on the server need no keeping. */
  async reservePictures<Target extends Project | Composition>(
    target: Target,
    _context?: string,
    _checkErrors?: boolean,
  ): Promise<Target> {
    return target;
  }

  async releasePictures(_context: string): Promise<void> {}

  async hasElementErrors(_project: Project): Promise<boolean> {
    return false;
  }

  /** Whether backgrounds, clip arts or frames of the design are no longer offered. */
  async areResourcesMissing(project: Project): Promise<boolean> {
    return (await project.loadComposition())?.areResourcesMissing() ?? false;
  }

  async removeMissingResources(project: Project): Promise<Project> {
    const composition = await project.loadComposition();
    const repaired = await composition?.removeMissingResources();
    if (repaired && repaired !== composition) {
      project.getCompositionCartItem()?.setComposition(repaired);
    }
    return project;
  }

  canImportExportProjects(): boolean {
    return false;
  }

  /** Lets the user choose a file; its pictures are kept for the project of that id. */
  readProjectExport(_ownerId: string): Promise<ProjectExport> {
    return this.refuse("import projects");
  }

  writeProjectExport(
    _title: string,
    _projectText: string,
    _metaText: string,
    _pictureIds: readonly string[],
  ): Promise<unknown> {
    return this.refuse("export projects");
  }

  protected refuse(operation: string): Promise<never> {
    const text = `The project service ${this.type} can't ${operation}`;
    return Promise.reject(new UnsupportedOperationError(text));
  }

  createProjectFromCartItem(
    name: string,
    description: string,
    cartItem: CartItem,
    save = true,
  ): CancelablePromise<Project> {
    const product = cartItem.getProduct();
    const descriptor = new ProjectDescriptor(
      UUID.randomUUID(),
      name,
      description,
      product.getId(),
      product.getGroupId(),
      true,
      false,
      cartItem.getOptions(),
    );
    descriptor.setProjectServiceType(this.type);
    const project = new Project(this, descriptor, cartItem).bind();
    return save ? this.saveProject(project) : CancelablePromise.resolve(project);
  }

  /** Changes a project where it is kept. */
  protected async updateSavedProject(
    projectOrId: ProjectOrId,
    change: (project: Project) => unknown,
    write: (project: Project, uri: string) => unknown,
    after: (project: Project) => unknown = () => {},
    onProgress: ProgressCallback = () => {},
  ): Promise<Project> {
    onProgress(PROGRESS_INDETERMINATE);
    const [project, uri] = await Promise.all([
      projectOrId instanceof Project ? projectOrId : this.loadProject(projectOrId),
      this.findProjectUri(projectOrId),
    ]);
    await change(project);
    await write(project, uri);
    await after(project);
    onProgress(PROGRESS_DONE);
    return project;
  }

  /** The pages to store. On a device they show its own pictures, which need no server. */
  getPages(composition: Composition): readonly Page[] {
    const copy = composition.clone();
    for (const picture of copy.getPictures()) {
      if (!(picture instanceof HybridPicture)) continue;
      const localPicture = picture.getInitialPicture();
      if (!localPicture.isLocal()) {
        throw new IllegalStateError("Composition contains hybrid pictures without local picture");
      }
      copy.replacePicture(picture, localPicture);
    }
    return copy.getPages();
  }

  /** All projects, marked with what has become of their products. */
  async findProjects(): Promise<ProjectDescriptor[]> {
    await portfolio.load();
    const descriptors = await this.loadProjectDescriptors();
    for (const descriptor of descriptors) {
      descriptor.setProjectServiceType(this.type);
      const product = descriptor.findProduct();
      descriptor.setAvailable(product !== null);
      if (product) descriptor.setExpiredProduct(product.isExpired(descriptor.getOptions()));
    }
    return descriptors;
  }

  async exportProject(id: string): Promise<unknown> {
    const text = await this.loadProjectRaw(id);
    const { title, pictureIds } = RawProjectAnalyzer.getProjectData(text);
    const info = await this.runtime.getPublicClientInfo();
    const { operatorId, locale, country, runtime, version } = info;
    const saveDate = new Date().toISOString();
    const meta = { operatorId, locale, country, runtime, version, saveDate };
    return this.writeProjectExport(title || "export", text, JSON.stringify(meta, null, 4), [
      ...new Set(pictureIds),
    ]);
  }

  async importProject(): Promise<void> {
    const id = UUID.randomUUID();
    const { projectJson, projectType, pictureIdMap, pictures } = await this.readProjectExport(id);
    if (projectType?.toLowerCase() === "tenzo") return;
    const record = JSON.parse(projectJson) as ProjectRecord;
    const project = await Project.read(
      { ...record, descriptor: { ...record.descriptor, id } },
      this,
    );
    const composition = await project.loadComposition();
    for (const [oldId, newId] of Object.entries(pictureIdMap)) {
      const picture = pictures.find((candidate) => candidate.getId() === newId);
      if (!picture) throw new IllegalArgumentError(`The export lacks the picture ${newId}`);
      composition?.replacePictureId(oldId, picture);
    }
    await this.saveProject(project, false);
  }
}
