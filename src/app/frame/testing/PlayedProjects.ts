import { type PlayedShop, Refusal } from "../../testing/PlayedShop";

/** Each kind of design has members of its own. */
export type DesignRecord = ReturnType<qem.cart.CartItem["toObject"]>;
type DescriptorRecord = Parameters<typeof qem.project.ProjectDescriptor.fromObject>[0];

export interface PlayedProject {
  readonly id: string;
  readonly userId: string;
  name: string;
  cartItem: DesignRecord;
  lastModified: number;
}

/** The part of a played server that keeps the customers' projects. */
export class PlayedProjects {
  readonly projects = new Map<string, PlayedProject>();
  /** Told of each design before it is stored, with the one in whose place it comes. */
  onStore = (_project: PlayedProject, _former?: PlayedProject): void => {};

  onRename = (_project: PlayedProject, _name: string): void => {};

  constructor(private readonly shop: PlayedShop) {
    const { routes } = shop;
    routes["GET qem/projects"] = (_, id) => {
      if (!id) return this.listOf(shop.requireUser()).map((each) => this.describe(each));
      const project = this.find(id);
      return { descriptor: this.describe(project), cartItem: project.cartItem };
    };
    routes["POST qem/pictures/validate"] = () => ({});
    routes["GET qem/projects/tenzo"] = (_, id) => this.find(id).cartItem;
    routes["POST qem/projects"] = ({ body }) =>
      this.describe(this.store(shop.createId(), body.name, body.cartItem));
    routes["PUT qem/projects"] = ({ body }, id) => {
      const project = this.find(id);
      return this.describe(this.store(id, project.name, body.cartItem));
    };
    routes["DELETE qem/projects"] = (_, id) => {
      this.projects.delete(this.find(id).id);
    };
  }

  listOf(userId: string): readonly PlayedProject[] {
    return [...this.projects.values()].filter((project) => project.userId === userId);
  }

  private find(id: string): PlayedProject {
    const project = this.projects.get(id);
    if (project?.userId === this.shop.requireUser()) return project;
    throw project ? new Refusal(403, "OTHER_ACCOUNT") : new Refusal(404, "NOT_FOUND");
  }

  store(id: string, name: string, cartItem: DesignRecord, userId = this.shop.requireUser()) {
    const project = { id, userId, name, cartItem, lastModified: Date.now() };
    this.onStore(project, this.projects.get(id));
    this.projects.set(id, project);
    // Their paths have the number in their middle.
    this.shop.routes[`PUT qem/projects/${id}/name`] = ({ body }) => {
      const project = this.find(id);
      this.onRename(project, body);
      project.name = body;
    };
    this.shop.routes[`PUT qem/projects/${id}/description`] = () => null;
    this.shop.routes[`GET qem/projects/${id}/resources`] = () => ({
      backgroundUris: [],
      clipartUris: [],
      decoEffectGroupIds: [],
    });
    return project;
  }

  private describe({ id, name, cartItem, lastModified }: PlayedProject): DescriptorRecord {
    return {
      id,
      name,
      description: "",
      productId: cartItem.productId,
      productGroupId: cartItem.groupId ?? null,
      available: true,
      options: cartItem.options,
      lastModified,
      expiration: -1,
      sizeInBytes: 1,
    };
  }
}
