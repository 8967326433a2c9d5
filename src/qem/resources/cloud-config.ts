import { register } from "@/nuvel/core/registry";

/** The kinds of resources that a content server may hold, as their URIs name them. */
export const cloudResourceTypes = ["backgrounds", "cliparts", "decoeffects", "layouts"] as const;
export type CloudResourceType = (typeof cloudResourceTypes)[number];

export interface CloudBranchRecord extends Partial<Record<CloudResourceType, boolean>> {
  readonly name: string;
}

export interface CloudRepositoryRecord {
  readonly name: string;
  /** The branch that is served. */
  readonly active: string;
  readonly branches?: readonly CloudBranchRecord[];
}

/** Which repositories of design resources come from a content server in place of the platform server. */
export interface CloudConfigRecord {
  /** Without a slash at the end. */
  readonly baseUri: string;
  /** Mirrors the platform's resource paths. With a slash at the end. */
  readonly cdnBaseUri?: string | null;
  readonly repositories: readonly CloudRepositoryRecord[];
  readonly deliverProductViewsViaCDN?: unknown;
  readonly decoEffectGroups?: unknown;
}

type Unchecked = Readonly<Record<string, unknown>>;

function findFault(configuration: unknown): string | null {
  if (!configuration) return "configuration must be set";
  if (typeof configuration !== "object") return "configuration must be of type Object";
  const { cdnBaseUri, baseUri, repositories } = configuration as Unchecked;
  if (cdnBaseUri != null && typeof cdnBaseUri !== "string") {
    return "cdnBaseUri must be of type string";
  }
  if (baseUri == null) return "configuration must have a baseUri";
  if (typeof baseUri !== "string") return "baseUri must be of type string";
  if (repositories == null) return "configuration must have a repository property";
  if (typeof repositories !== "object") return "repositories must be of type Object";
  for (const repository of Object.values(repositories as readonly Unchecked[])) {
    if (!repository?.["name"]) return "repositories must have a name property";
    if (!repository["active"]) return "repositories must have an active property";
    for (const branch of Object.values((repository["branches"] ?? []) as readonly Unchecked[])) {
      if (!branch?.["name"]) return "branch must have a name property";
      for (const type of cloudResourceTypes) {
        if (branch[type] != null && typeof branch[type] !== "boolean") {
          return `branch must have ${type} property which is of type boolean`;
        }
      }
    }
  }
  return null;
}

export class CloudConfigJsonValidator {
  static {
    register(this, "qem.resources.CloudConfigJsonValidator");
  }

  static validate(configuration: unknown): configuration is CloudConfigRecord {
    const fault = findFault(configuration);
    if (fault) console.warn(fault);
    return fault === null;
  }
}
