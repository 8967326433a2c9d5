import { register } from "@/nuvel/core/registry";
import type { CartItem } from "../cart/items";
import { isThumbnailCartItem } from "../cart/items";
import { stoppable } from "../cart/progress/stoppable";
import { ItemsUpload } from "../cart/progress/uploads";
import { ProgressStep } from "../progress";
import type { ProjectDescriptorRecord } from "../records/projects";
import { Project } from "./project";
import { ProjectDescriptor } from "./project-descriptor";
import type { ProjectService } from "./project-service";
import { createProject, type ProjectContent, saveProject } from "./server-projects";

const THUMBNAIL_SIZE = 512;

export interface ProjectCreateRequest {
  readonly name: string;
  readonly description: string;
  readonly cartItem: CartItem;
  readonly service: ProjectService;
}

/** Sends one cart item as a project; `send` gets what all requests have in common. */
abstract class ProjectStep extends ProgressStep<Project> {
  constructor(
    cartItem: CartItem,
    service: ProjectService,
    send: (content: ProjectContent) => Promise<ProjectDescriptorRecord>,
  ) {
    const run = async (checkCanceled: () => void) => {
      this.setAction("upload");
      const thumbnailDataUrl = await drawThumbnail(cartItem);
      checkCanceled();
      const descriptor = ProjectDescriptor.fromObject(await send({ cartItem, thumbnailDataUrl }));
      descriptor.setProjectServiceType(service.getType());
      return new Project(service, descriptor, cartItem).bind();
    };
    super(stoppable(run), "uploadProject", false, false, 1);
  }
}

async function drawThumbnail(item: CartItem): Promise<string | null> {
  if (!isThumbnailCartItem(item)) return null;
  await item.updateThumbnail(THUMBNAIL_SIZE);
  return item.getThumbnailDataUrl() ?? null;
}

/** Creates a project. */
export class ProjectUploadStep extends ProjectStep {
  static {
    register(this, "qem.project.progress.ProjectUploadStep");
  }

  constructor({ name, description, cartItem, service }: ProjectCreateRequest) {
    super(cartItem, service, (content) => createProject({ name, description, ...content }));
  }
}

/** Stores a project anew. */
export class SaveProjectUploadStep extends ProjectStep {
  static {
    register(this, "qem.project.progress.SaveProjectUploadStep");
  }

  constructor(project: Project) {
    super(project.getCartItem(), project.getProjectService(), (content) =>
      saveProject(project.getId(), content),
    );
  }
}

/** Brings a project to the server, after the pictures and texts that it shows. */
export class ProjectUpload extends ItemsUpload<Project> {
  static {
    register(this, "qem.project.progress.ProjectUpload");
  }

  constructor(private readonly source: Project | ProjectCreateRequest) {
    super([source instanceof Project ? source.getCartItem() : source.cartItem], () => [], true);
  }

  protected override uploadItems(): ProgressStep {
    const { source } = this;
    return source instanceof Project
      ? new SaveProjectUploadStep(source)
      : new ProjectUploadStep(source);
  }
}
