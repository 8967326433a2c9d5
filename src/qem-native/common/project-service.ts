import type { FileArea, Reservations, ReservedPictureInfo } from "./container";
import { type Composition, SaveLocalProject } from "./save-project";

const { Project, ProjectDescriptor, ProjectError, ProjectService, TwinFile } = qem.project;
const { PROGRESS_DONE, PROGRESS_INDETERMINATE } = qem.core;

type Project = qem.project.Project;
type ProjectDescriptor = qem.project.ProjectDescriptor;
type ProjectRecord = qem.project.ProjectRecord;
type ProjectOrId = Project | string;
type OnProgress = qem.core.ProgressCallback;

const INDEX_FILE = "projects/index.json";
/** What can't be read is kept here, before a new index begins. */
const DAMAGED_INDEX = "projects/index.damaged";
const PROJECT_FILE = "projects/%ID%.json";
const PREVIEW_IMAGE_FILE = "projects/%ID%.jpg.base64";

const copyOf = (path: string) => path.replace(/json$/, "copy.json");

const idOf = (project: ProjectOrId) => (project instanceof Project ? project.getId() : project);

/**
 * The older editor's projects on the device. Each is a file, an entry in the index, a preview, and the
 * reservation of its pictures under its id.
 */
export abstract class AbstractNativeProjectService extends ProjectService {
  static {
    nuvel.register(this, "qem.native.AbstractNativeProjectService");
  }

  static readonly INDEX_FILE = INDEX_FILE;
  static readonly PROJECT_FILE = PROJECT_FILE;
  static readonly PREVIEW_IMAGE_FILE = PREVIEW_IMAGE_FILE;

  private lastIndexAccess: Promise<unknown> = Promise.resolve();

  constructor(runtime: qem.runtime.ContainerRuntime) {
    super(runtime, ProjectService.Type.OFFLINE);
  }

  protected abstract getFileArea(): FileArea;
  protected abstract getReservations(): Reservations;

  writeJson(path: string, value: unknown): Promise<void> {
    return this.getFileArea().write(path, JSON.stringify(value));
  }

  writeProject(path: string, project: Project): Promise<void> {
    const record = qem.io.HybridPicture.withoutUploadedPictures(() => project.toObject());
    return this.getTwinFile(path).write(JSON.stringify(record));
  }

  private getTwinFile(path: string): qem.project.TwinFile {
    return new TwinFile(this.getFileArea(), path, copyOf(path));
  }

  async readJson<T>(path: string): Promise<T> {
    return JSON.parse(await this.readText(path));
  }

  readText(path: string): Promise<string> {
    return this.getFileArea().read(path);
  }

  isFile(path: string): Promise<boolean> {
    return this.getFileArea().exists(path);
  }

  removeFile(path: string): Promise<void> {
    return this.getFileArea().remove(path);
  }

  getReservedPictureInfos(
    context: string,
    ids: readonly string[],
  ): Promise<readonly ReservedPictureInfo[]> {
    return this.getReservations().getInfos(context, ids);
  }

  createOrUpdatePictureReservation(context: string, ids: readonly string[]): Promise<void> {
    return this.getReservations().reserve(context, ids);
  }

  override releasePictures(context: string): Promise<void> {
    return this.getReservations().release(context);
  }

  indexFile(): string {
    return INDEX_FILE;
  }

  buildPreviewImageUri(id: string): string {
    return PREVIEW_IMAGE_FILE.replace("%ID%", () => id);
  }

  override findProjectUri(project: ProjectOrId): Promise<string> {
    return this.getProjectFile(idOf(project), false);
  }

  async getProjectFile(id: string, mustExist: boolean): Promise<string> {
    const path = PROJECT_FILE.replace("%ID%", () => id);
    if (mustExist && !(await this.isFile(path))) {
      const text = `Project file ${path} does not exist.`;
      throw new ProjectError(ProjectError.PROJECT_FILE_NOT_FOUND, text);
    }
    return path;
  }

  /** Entries whose file is missing or damaged stay as the index has them. */
  async loadProjectDescriptors(): Promise<ProjectDescriptor[]> {
    const descriptors = await this.inTurn(() => this.readIndex());
    const readOptions = async (descriptor: ProjectDescriptor) => {
      try {
        const path = await this.getProjectFile(descriptor.getId(), true);
        const { options } = await this.readJson<ProjectRecord>(path);
        if (options) descriptor.setOptions(options);
      } catch (error) {
        const isMissing = error instanceof ProjectError;
        console.warn(
          isMissing ? "problem with project file" : "failed to read project file",
          error,
        );
      }
    };
    await Promise.all(descriptors.map(readOptions));
    return descriptors;
  }

  async loadProject(id: string, onProgress: OnProgress = () => {}): Promise<Project> {
    const project = await this.readProject(id, onProgress);
    const result = await qem.update.projectValidator.checkProject(project);
    if (!result.isValid()) throw `Project with ID ${id} is invalid: ${result.getProblems()}`;
    await this.checkUnloadablePictures(project, id);
    this.onProjectLoaded().trigger({ project, transformations: [] });
    return project;
  }

  /** The project as it is stored, unchecked and unannounced. */
  async readProject(id: string, onProgress: OnProgress = () => {}): Promise<Project> {
    const text = await this.readProjectFile(id, "", onProgress);
    onProgress(PROGRESS_DONE);
    try {
      return await Project.read(JSON.parse(text), this);
    } catch (error) {
      const message = `Project with ID ${id} cannot be loaded: ${error}`;
      throw new ProjectError(ProjectError.PROJECT_FILE_INVALID, message, error);
    }
  }

  override loadProjectRaw(id: string, onProgress: OnProgress = () => {}): Promise<string> {
    return this.readProjectFile(id, " (raw)", onProgress);
  }

  private async readProjectFile(id: string, manner: string, onProgress: OnProgress) {
    onProgress(PROGRESS_INDETERMINATE, `Opening project${manner} with ID: ${id}`);
    const path = await this.getProjectFile(id, true);
    onProgress(PROGRESS_INDETERMINATE, `Opening project file${manner}: ${path}`);
    return this.getTwinFile(path).read();
  }

  saveProject(project: Project, checkPictures = true): SaveLocalProject {
    return new SaveLocalProject(project, this.getRuntime(), this, checkPictures);
  }

  /** Without a preview the project is as good as with one: failures are only noted. */
  override async updatePreviewImage(project: Project): Promise<void> {
    const id = project.getId();
    try {
      const image = await qem.project.createPreviewImage(project);
      if (image) await this.writeJson(this.buildPreviewImageUri(id), image);
    } catch (error) {
      console.warn(`Creation and/or storage of preview image for project '${id}' failed.`, error);
    }
  }

  async findPreviewImageUrl(descriptor: ProjectDescriptor): Promise<string> {
    const path = this.buildPreviewImageUri(descriptor.getId());
    const { mimeType, base64 } = await this.readJson<qem.project.PreviewImage>(path);
    return `data:${mimeType};base64,${base64}`;
  }

  updateProjectName(project: ProjectOrId, name: string, onProgress?: OnProgress): Promise<void> {
    return this.describe(project, (descriptor) => descriptor.setName(name), onProgress);
  }

  updateProjectDescription(
    project: ProjectOrId,
    text: string,
    onProgress?: OnProgress,
  ): Promise<void> {
    return this.describe(project, (descriptor) => descriptor.setDescription(text), onProgress);
  }

  override setProjectAvailable(project: Project): Promise<void> {
    return this.describe(project, (descriptor) => descriptor.setAvailable(true));
  }

  override setProjectUnavailable(project: Project): Promise<void> {
    return this.describe(project, (descriptor) => descriptor.setAvailable(false));
  }

  private async describe(
    target: ProjectOrId,
    change: (descriptor: ProjectDescriptor) => void,
    onProgress?: OnProgress,
  ): Promise<void> {
    await this.updateSavedProject(
      // Opening it would mark the photos that are out of reach at the moment.
      target instanceof Project ? target : await this.readProject(target),
      (project) => change(project.getDescriptor()),
      (project, path) => this.writeProject(path, project),
      () => this.updateProjectDescriptors(),
      onProgress,
    );
  }

  /** Rebuilds the index from the project files. A damaged one keeps its entry, by which it can be deleted. */
  async updateProjectDescriptors(): Promise<ProjectDescriptor[]> {
    const renew = async (entry: ProjectDescriptor) => {
      const path = await this.getProjectFile(entry.getId(), false);
      if (!(await this.isFile(path))) return [];
      const record = await this.readJson<ProjectRecord>(path).catch(() => null);
      return record?.descriptor ? ProjectDescriptor.fromObject(record.descriptor) : entry;
    };
    const descriptors = await this.changeIndex(async (entries) =>
      (await Promise.all(entries.map(renew))).flat(),
    );
    this.onProjectsUpdated().trigger(null);
    return descriptors;
  }

  async addProjectDescriptor(descriptor: ProjectDescriptor): Promise<ProjectDescriptor> {
    await this.changeIndex((entries) => [descriptor, ...without(entries, descriptor.getId())]);
    return descriptor;
  }

  async deleteProjectDescriptor(id: string): Promise<void> {
    await this.changeIndex((entries) => without(entries, id));
  }

  private async readIndex(): Promise<ProjectDescriptor[]> {
    if (!(await this.isFile(INDEX_FILE))) return [];
    const text = await this.getTwinFile(INDEX_FILE).read();
    try {
      return ProjectDescriptor.fromObjects(JSON.parse(text));
    } catch (error) {
      console.error("The list of projects is damaged:", error);
      await this.getFileArea().write(DAMAGED_INDEX, text);
      return [];
    }
  }

  private changeIndex(
    change: (entries: ProjectDescriptor[]) => ProjectDescriptor[] | Promise<ProjectDescriptor[]>,
  ): Promise<ProjectDescriptor[]> {
    return this.inTurn(async () => {
      const entries = await change(await this.readIndex());
      const records = entries.map((entry) => entry.toObject());
      await this.getTwinFile(INDEX_FILE).write(JSON.stringify(records));
      return entries;
    });
  }

  /** One access at a time: each writes the whole file, and an update of the data marks all projects at once. */
  private inTurn<Result>(access: () => Promise<Result>): Promise<Result> {
    const done = this.lastIndexAccess.then(access);
    this.lastIndexAccess = done.catch(() => undefined);
    return done;
  }

  override async reservePictures<Target extends Project | Composition>(
    target: Target,
    context?: string,
    checkPictures = true,
  ): Promise<Target> {
    const { owner, ids } = await findPictures(target, context);
    await this.createOrUpdatePictureReservation(owner, ids);
    if (checkPictures && (await this.checkUnloadablePictures(target, owner))) {
      const text = `Project with ID ${owner} has element errors`;
      throw new ProjectError(ProjectError.PROJECT_HAS_ELEMENT_ERRORS, text);
    }
    return target;
  }

  /**
   * Marks the elements whose pictures are gone, and returns whether there were any. A question that the
   * container fails to answer says nothing about the pictures, so it rejects.
   */
  async checkUnloadablePictures(target: Project | Composition, context?: string): Promise<boolean> {
    const { composition, owner, ids } = await findPictures(target, context);
    const infos = await this.getReservedPictureInfos(owner, ids);
    const present = new Set(infos.filter(({ exists }) => exists).map(({ id }) => id));
    const missing = ids.filter((id) => !present.has(id));
    return missing.length > 0 && (composition?.updateUnloadablePictureElements(missing) ?? false);
  }

  /** Also of what opening the project has marked. */
  override async hasElementErrors(project: Project): Promise<boolean> {
    await this.checkUnloadablePictures(project);
    const composition = await project.loadComposition();
    return composition?.getPictureElements().some((element) => element.getError()) ?? false;
  }

  async deleteProject(project: ProjectOrId): Promise<void> {
    const id = idOf(project);
    const path = await this.getProjectFile(id, true);
    await this.removeFile(path);
    await this.releasePictures(id);
    // A project may have been saved without them.
    for (const file of [copyOf(path), this.buildPreviewImageUri(id)])
      if (await this.isFile(file)) await this.removeFile(file);
    await this.deleteProjectDescriptor(id);
    this.onProjectDeleted().trigger(id);
  }

  /** Whether projects of the newer editors can be exported and imported. */
  canReadWriteTenzoProjectExports(): boolean {
    return false;
  }

  /** Resolves with the name of the file. */
  async writeTenzoProjectExport(_name: string, _id: string): Promise<string> {
    throw new nuvel.UnsupportedOperationError("This container can't export such projects");
  }
}

const without = (entries: readonly ProjectDescriptor[], id: string) =>
  entries.filter((entry) => entry.getId() !== id);

/** The pictures of a design that lie on the device, and under what context they are kept. */
async function findPictures(target: Project | Composition, context?: string) {
  const owner = context ?? (target instanceof Project ? target.getId() : null);
  if (!owner) throw new nuvel.IllegalArgumentError("No context set");
  const composition = target instanceof Project ? await target.loadComposition() : target;
  return { composition, owner, ids: [...new Set(composition?.getLocalPictureIds())] };
}
