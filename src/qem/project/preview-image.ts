import { FatalError } from "@/nuvel/core/errors";
import { renderView } from "../core/composition-model";
import type { Project } from "./project";

/** A picture of the design's first view, as devices keep it beside the project. */
export interface PreviewImage {
  readonly projectId: string;
  readonly mimeType: string;
  readonly base64: string;
}

const SIZE = 512;
const QUALITY = 0.98;

/** Null for designs of the newer editors, which draw themselves. */
export async function createPreviewImage(project: Project): Promise<PreviewImage | null> {
  const composition = await project.loadComposition();
  if (!composition) return null;
  const dataUrl = await renderView(composition.getView(0), SIZE, "image/jpeg", QUALITY);
  const [, mimeType, base64] = /^data:(.+\/.+);base64,(.*)$/.exec(dataUrl) ?? [];
  if (!mimeType || base64 === undefined) {
    throw new FatalError(`The preview is no data address: ${dataUrl.slice(0, 40)}`);
  }
  return { projectId: project.getId(), mimeType, base64 };
}
