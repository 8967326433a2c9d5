import type { ProductService } from "../catalogue/ProductService";
import type { ProjectService } from "./ProjectService";
import { ProjectServiceProxy } from "./ProjectServiceProxy";
import { StorageType } from "./storageType";

type Descriptor = qem.project.ProjectDescriptor;
type Store = qem.project.ProjectService;

const { OFFLINE, TENZO_OFFLINE, HYBRID_OFFLINE } = StorageType;

/** Lists the device projects of both editors as one, and sends each operation to the project's own store. */
export class HybridOfflineStorageServiceProxy extends ProjectServiceProxy {
  private readonly legacyOfflineProjectService: Store | null;
  private readonly tenzoOfflineProjectService: Store | null;

  constructor(
    projects: Pick<
      ProjectService,
      "hasOfflineProjectService" | "tenzoOfflineStorageEnabled" | "getQemJsService"
    >,
    private readonly productService: Pick<
      ProductService,
      "getProductForStoredProject" | "loadPortfolio"
    >,
  ) {
    super(HYBRID_OFFLINE);
    this.legacyOfflineProjectService = projects.hasOfflineProjectService
      ? projects.getQemJsService(OFFLINE)
      : null;
    this.tenzoOfflineProjectService = projects.tenzoOfflineStorageEnabled
      ? projects.getQemJsService(TENZO_OFFLINE)
      : null;
  }

  /** Unlike the base class, leaves each descriptor the type of its own store. */
  override async findProjects(): Promise<Descriptor[]> {
    // Without a catalogue every project would look unavailable.
    await this.productService.loadPortfolio();
    const descriptors = await this.loadProjectDescriptors();
    for (const descriptor of descriptors) {
      const product = await this.productService
        .getProductForStoredProject(descriptor)
        .catch(() => null);
      descriptor.setAvailable(product !== null);
      if (product) descriptor.setExpiredProduct(product.isExpired(descriptor.getOptions()));
    }
    return descriptors;
  }

  override async loadProjectDescriptors(): Promise<Descriptor[]> {
    const descriptors = [
      ...(await list(this.legacyOfflineProjectService, OFFLINE)),
      ...(await list(this.tenzoOfflineProjectService, TENZO_OFFLINE)),
    ];
    this.projectDescriptorsById.clear();
    for (const each of descriptors) this.projectDescriptorsById.set(each.getId(), each);
    return descriptors;
  }

  override async findPreviewImageUrl(descriptor: Descriptor): Promise<string> {
    return this.getProjectServiceByDescriptor(descriptor).findPreviewImageUrl(descriptor);
  }

  override async deleteProject(id: string): Promise<unknown> {
    return this.getProjectServiceById(id).deleteProject(id);
  }

  override async updateProjectName(id: string, name: string): Promise<void> {
    return this.getProjectServiceById(id).updateProjectName(id, name);
  }

  override async updateProjectDescription(id: string, description: string): Promise<void> {
    return this.getProjectServiceById(id).updateProjectDescription(id, description);
  }

  private getProjectServiceById(id: string): Store {
    return this.getProjectServiceByDescriptor(this.getProjectDescriptorById(id));
  }

  private getProjectServiceByDescriptor(descriptor: Descriptor): Store {
    const type = descriptor.getProjectServiceType();
    if (!type) {
      const text = "Invalid projectDescriptor: projectServiceType is not set";
      console.error(text, descriptor);
      throw new Error(text);
    }
    if (type !== TENZO_OFFLINE && type !== OFFLINE) {
      throw new Error(
        `Invalid projectDescriptor: projectServiceType should be '${TENZO_OFFLINE}' or '${OFFLINE}'`,
      );
    }
    const store =
      type === TENZO_OFFLINE ? this.tenzoOfflineProjectService : this.legacyOfflineProjectService;
    if (!store) throw new Error(`ProjectService for type '${type}' is not present!`);
    return store;
  }
}

async function list(store: Store | null, type: StorageType): Promise<Descriptor[]> {
  const descriptors = (await store?.loadProjectDescriptors()) ?? [];
  for (const descriptor of descriptors) descriptor.setProjectServiceType(type);
  return descriptors;
}
