import { paths } from "../core/paths";
import { Modality, type NodeRecord } from "../records/storage";
import type { NodeDirectory } from "./functions/storage-function";
import { ActiveContentNode, Node, ServiceNode } from "./node";

type OnOk<T> = ((result: T) => void) | null;
type OnFail = ((error: unknown) => void) | null;

/** Loads the tree of the user's online storage level by level, and keeps it for all screens. */
export class StorageService implements NodeDirectory {
  static {
    nuvel.register(this, "qem.storage.StorageService");
  }

  private rootServices: readonly Node[] | null = null;
  /** Undefined until it is loaded; null when there is none. */
  private activeContent: ActiveContentNode | null | undefined;
  private readonly nodes = new Map<string, Node>();
  private readonly children = new Map<string, readonly Node[]>();
  /** Counts the changes. What was asked for before one is not kept. */
  private revision = 0;

  constructor() {
    qem.core.session.onClientChanged().add(this.handleClientChange, this);
  }

  loadRootServices(ok?: OnOk<readonly Node[]>, fail?: OnFail): Promise<readonly Node[]> {
    return withDeprecatedCallbacks("loadRootServices", this.fetchRootServices(), ok, fail);
  }

  loadNodes(itemId: string, ok?: OnOk<readonly Node[]>, fail?: OnFail): Promise<readonly Node[]> {
    return withDeprecatedCallbacks("loadNodes", this.fetchChildren(itemId), ok, fail);
  }

  loadActiveContent(ok?: OnOk<Node | null>, fail?: OnFail): Promise<Node | null> {
    return withDeprecatedCallbacks("loadActiveContent", this.fetchActiveContent(), ok, fail);
  }

  getNode(itemId: string): Node | undefined {
    // Some servers have numbers for ids.
    return this.nodes.get(String(itemId));
  }

  getRootService(serviceId: string): Node | undefined {
    return this.rootServices?.find((service) => service.getServiceId() === serviceId);
  }

  updateNode(
    changed: Node | string,
    modality: Modality,
    ok?: OnOk<readonly Node[]>,
    fail?: OnFail,
  ): Promise<readonly Node[]> {
    const node = typeof changed === "string" ? this.getNode(changed) : changed;
    if (!node) throw new nuvel.IllegalArgumentError("Invalid node");
    const id = node.getItemId();
    this.revision++;
    this.forgetChildren(id);
    if (modality !== Modality.DATA) return withCallbacks(this.fetchChildren(id), ok, fail);

    this.nodes.delete(id);
    if (!(node instanceof ServiceNode)) return withCallbacks(this.fetchChildren(id), ok, fail);
    this.rootServices = null;
    const nextTurn = new Promise((resolve) => nuvel.queue(resolve, this, null));
    return withCallbacks(
      nextTurn.then(() => this.fetchRootServices()),
      ok,
      fail,
    );
  }

  /** The services carry the counts of their children, so they are loaded again after any change. */
  updateRootServices(
    modality: Modality,
    ok?: OnOk<readonly Node[]>,
    fail?: OnFail,
  ): Promise<readonly Node[]> {
    this.forgetServices(modality);
    return withCallbacks(this.fetchRootServices(), ok, fail);
  }

  private forgetServices(modality: Modality): void {
    this.revision++;
    this.rootServices = null;
    if (modality === Modality.META_DATA) return;
    this.activeContent = undefined;
    for (const id of [...this.children.keys()]) this.forgetChildren(id);
  }

  /** Somebody else has other albums. Whoever shows the services loads them anew. */
  private handleClientChange(): void {
    const services = this.rootServices ?? [];
    this.forgetServices(Modality.DATA);
    const ids = services.map((service) => service.getItemId());
    services[0]?.trigger("serviceDataModified", ids);
  }

  private async fetchRootServices(): Promise<readonly Node[]> {
    return (
      this.rootServices ??
      this.fetchNodes(paths.storage.rootNodes, (services) => {
        this.rootServices = services;
      })
    );
  }

  private async fetchChildren(itemId: string): Promise<readonly Node[]> {
    const known = this.children.get(itemId);
    if (known?.length) return known;
    const path = paths.storage.nodes(encodeURIComponent(itemId));
    return this.fetchNodes(path, (nodes) => this.children.set(itemId, nodes));
  }

  private async fetchNodes(path: string, keep: (nodes: Node[]) => void): Promise<Node[]> {
    const { revision } = this;
    const nodes = Node.fromObjects(await qem.get<NodeRecord[] | null>(path), this);
    if (revision === this.revision) {
      for (const node of nodes) this.nodes.set(node.getItemId(), node);
      keep(nodes);
    }
    return nodes;
  }

  private async fetchActiveContent(): Promise<Node | null> {
    if (this.activeContent !== undefined) return this.activeContent;
    const { revision } = this;
    const record = await qem.get<NodeRecord | null>(paths.storage.activeContent);
    const node = ActiveContentNode.fromObject(record, this);
    if (revision === this.revision) {
      this.activeContent = node;
      if (node && !this.nodes.has(node.getItemId())) this.nodes.set(node.getItemId(), node);
    }
    return node;
  }

  private forgetChildren(itemId: string): void {
    const children = this.children.get(itemId) ?? [];
    this.children.delete(itemId);
    for (const child of children) {
      this.nodes.delete(child.getItemId());
      this.forgetChildren(child.getItemId());
    }
  }
}

function withCallbacks<T>(promise: Promise<T>, ok?: OnOk<T>, fail?: OnFail): Promise<T> {
  if (ok || fail) promise.then(ok, fail);
  return promise;
}

function withDeprecatedCallbacks<T>(
  operation: string,
  promise: Promise<T>,
  ok?: OnOk<T>,
  fail?: OnFail,
): Promise<T> {
  if (ok || fail) {
    console.error(`Deprecation warning! Please convert call to ${operation} to Promise API`);
  }
  return withCallbacks(promise, ok, fail);
}

export const storageService = new StorageService();
