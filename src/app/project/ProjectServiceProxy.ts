/** A store that the application presents as a platform service, for listing and managing its projects. */
export abstract class ProjectServiceProxy extends qem.project.ProjectService {
  protected readonly projectDescriptorsById = new Map<string, qem.project.ProjectDescriptor>();

  constructor(type: ReturnType<qem.project.ProjectService["getType"]>) {
    super(qem.runtime.Runtime.get(), type);
  }

  /** The one that was listed or saved last. */
  getProjectDescriptorById(id: string): qem.project.ProjectDescriptor {
    const descriptor = this.projectDescriptorsById.get(id);
    if (!descriptor) throw new Error(`Failed to find ProjectDescriptor with ID ${id}`);
    return descriptor;
  }

  override loadProject(): Promise<never> {
    return this.refuse("load a project by its id");
  }

  override saveProject() {
    return nuvel.CancelablePromise.resolve<qem.project.Project>(this.refuse("save a project"));
  }
}
