import { register } from "@/nuvel/core/registry";
import {
  CloudConfigJsonValidator,
  type CloudConfigRecord,
  type CloudRepositoryRecord,
  cloudResourceTypes,
} from "./cloud-config";

/** The parts of a resource's URI that decide where it is loaded from. */
export interface ResourceRequest {
  readonly sourceUri: string;
  readonly repository: string;
  readonly resourceType: string;
}

/** Where design resources come from. Without a configuration the platform server has them all. */
export class CloudResourceConfiguration {
  static {
    register(this, "qem.resources.CloudResourceConfiguration");
  }

  private configuration: CloudConfigRecord | null = null;
  private repositories: ReadonlyMap<string, CloudRepositoryRecord> = new Map();

  /** Returns whether the configuration is valid; otherwise the previous one stays. */
  initialize(configuration: unknown): boolean {
    if (!CloudConfigJsonValidator.validate(configuration)) return false;
    this.configuration = configuration;
    this.repositories = new Map(
      Object.values(configuration.repositories).map((repository) => [repository.name, repository]),
    );
    return true;
  }

  resourceRequest(uri: string): ResourceRequest {
    const [, repository = "", resourceType = ""] =
      /^qem:\/resources\/([^/?]+)\/([^/?]+)/.exec(uri) ?? [];
    return { sourceUri: uri, repository, resourceType };
  }

  activeBranch({ repository }: ResourceRequest): string | null {
    return this.repositories.get(repository)?.active ?? null;
  }

  isInCloud({ repository, resourceType }: ResourceRequest): boolean {
    const { active, branches = [] } = this.repositories.get(repository) ?? {};
    const branch = Object.values(branches).find(({ name }) => name === active);
    const type = cloudResourceTypes.find((known) => known === resourceType);
    return Boolean(branch && type && branch[type]);
  }

  /** Whether the URI leads to the content server or the delivery network. */
  isCloudUri(url: string): boolean {
    return [this.getBaseUri(), this.getCDNBaseUri()].some((base) => base && url.startsWith(base));
  }

  getBaseUri(): string | null {
    return this.configuration?.baseUri || null;
  }

  hasCDNBaseUri(): boolean {
    return this.getCDNBaseUri() !== null;
  }

  getCDNBaseUri(): string | null {
    return this.configuration?.cdnBaseUri || null;
  }

  isDecoEffectGroupsInCloud(): boolean {
    return Boolean(this.configuration?.decoEffectGroups);
  }

  isDeliverProductViewsViaCDN(): boolean {
    return Boolean(this.configuration?.deliverProductViewsViaCDN);
  }
}

export const cloudResourceConfiguration = new CloudResourceConfiguration();
