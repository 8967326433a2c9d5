import { IllegalStateError } from "@/nuvel/core/errors";
import { paths } from "../core/paths";
import { getAbsoluteUrl } from "../core/urls";
import {
  type CloudResourceConfiguration,
  cloudResourceConfiguration,
  type ResourceRequest,
} from "./cloud";

export interface Route {
  /** A server path, a resource URI or a whole URL. */
  readonly uri: string;
  readonly withCredentials: boolean;
}

export interface ImageRoute {
  readonly imageUri: string;
  readonly isCrossOrigin: boolean;
  readonly crossOriginMode: "anonymous" | "use-credentials";
}

/** Effects are stretched over elements of all sizes, so the content server has their tiles in one size only. */
const TILE_SIZE = 512;

/** The path under which the platform server, or a mirror of it, has the definition of a resource. */
export function toServerPath(uri: string): string {
  return uri.replace(/^qem:/, "qem/vrx");
}

abstract class Router {
  constructor(protected readonly configuration: CloudResourceConfiguration) {}

  /** The content server keeps each branch of a repository in a folder of its own. */
  protected toBranchUri({ sourceUri, repository, ...rest }: ResourceRequest): string {
    const branch = this.configuration.activeBranch({ sourceUri, repository, ...rest });
    if (!branch) {
      throw new IllegalStateError(
        `No repository in the configuration matches the determined repository ${repository} in the source uri: ${sourceUri}`,
      );
    }
    const path = sourceUri.slice(`qem:/resources/${repository}`.length);
    return `${this.configuration.getBaseUri()}/${repository}/${branch}${path}`;
  }
}

/** Leads to the definitions of resources. */
export class JsonRouter extends Router {
  route(uri: string): Route {
    const request = this.configuration.resourceRequest(uri);
    if (this.configuration.isInCloud(request)) {
      return { uri: this.createCloudUrl(request), withCredentials: false };
    }
    const mirror = this.configuration.getCDNBaseUri();
    return { uri: mirror ? mirror + toServerPath(uri) : uri, withCredentials: true };
  }

  createCloudUrl(request: ResourceRequest): string {
    return `${this.toBranchUri(request).replace(/\?.*$/, "")}.json`;
  }
}

/** Leads to the pictures of backgrounds and cliparts and to the tiles of effects. */
export class ImageRouter extends Router {
  route(uri: string, size: number): ImageRoute {
    const request = this.configuration.resourceRequest(uri);
    if (this.configuration.isInCloud(request)) return this.createCloudUrl(request, size);
    const mirror = this.configuration.getCDNBaseUri();
    return mirror
      ? toServerRoute(mirror + paths.design.resourceImage(uri, size))
      : this.fallbackRoute(uri, size);
  }

  fallbackRoute(uri: string, size: number): ImageRoute {
    return toServerRoute(getAbsoluteUrl(paths.design.resourceImage(uri, size), true));
  }

  createCloudUrl(request: ResourceRequest, size: number): ImageRoute {
    const { resourceType } = request;
    const extension = resourceType === "backgrounds" ? "jpg" : "png";
    const servedSize = resourceType === "decoeffects" ? TILE_SIZE : size;
    return {
      imageUri: `${this.toBranchUri(request)}_${servedSize}.${extension}`,
      isCrossOrigin: true,
      crossOriginMode: "anonymous",
    };
  }
}

/** Leads to the pictures that belong to the views of products. */
export class ViewImageRouter extends Router {
  route(url: string): ImageRoute {
    const mirror = this.configuration.getCDNBaseUri();
    const isMirrored = this.configuration.isDeliverProductViewsViaCDN() && !/^https?:/.test(url);
    return mirror && isMirrored
      ? toServerRoute(mirror + url.replace(/^\//, ""))
      : this.fallbackRoute(url);
  }

  fallbackRoute(url: string): ImageRoute {
    return toServerRoute(getAbsoluteUrl(url, true));
  }
}

export class DecoEffectGroupRouter extends Router {
  route(groupId: string): Route {
    const mirror = this.configuration.getCDNBaseUri();
    if (mirror) return { ...this.fallbackRoute(groupId), uri: mirror + getGroupPath(groupId) };
    const baseUri = this.configuration.getBaseUri();
    return baseUri && this.configuration.isDecoEffectGroupsInCloud()
      ? { uri: `${baseUri}/decoEffectGroup/${groupId}.json`, withCredentials: false }
      : this.fallbackRoute(groupId);
  }

  fallbackRoute(groupId: string): Route {
    return { uri: getGroupPath(groupId), withCredentials: true };
  }
}

const getGroupPath = paths.design.decoEffectGroup;

/** Canvases may be read only when pictures of other origins were asked for with permission. */
function toServerRoute(imageUri: string): ImageRoute {
  const { origin } = new URL(imageUri, document.baseURI);
  const isCrossOrigin = /^https?:/.test(imageUri) && origin !== location.origin;
  return { imageUri, isCrossOrigin, crossOriginMode: "use-credentials" };
}

export const jsonRouter = new JsonRouter(cloudResourceConfiguration);
export const imageRouter = new ImageRouter(cloudResourceConfiguration);
export const decoEffectImageRouter = new ImageRouter(cloudResourceConfiguration);
export const viewImageRouter = new ViewImageRouter(cloudResourceConfiguration);
export const decoEffectGroupRouter = new DecoEffectGroupRouter(cloudResourceConfiguration);
