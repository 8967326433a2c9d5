import { UnsupportedOperationError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { createPreviewImage, type PreviewImage } from "./preview-image";
import type { Project } from "./project";

const DATABASE = "qem.project";
const PREVIEWS = "project_preview_image";

/** The browser's own store of what belongs to projects. */
export const database = {
  open(): Promise<IDBDatabase> {
    return new Promise((resolve, reject) => {
      const request = indexedDB.open(DATABASE, 1);
      request.onupgradeneeded = () => {
        request.result.createObjectStore(PREVIEWS, { keyPath: "projectId" });
      };
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  },

  async putPreviewImage(image: PreviewImage): Promise<void> {
    const opened = await database.open();
    try {
      await new Promise<void>((resolve, reject) => {
        const transaction = opened.transaction(PREVIEWS, "readwrite");
        transaction.objectStore(PREVIEWS).put(image);
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error);
      });
    } finally {
      opened.close();
    }
  },
};

/** Keeps previews in the browser. */
export class IndexedDbProjectService {
  static {
    register(this, "qem.project.IndexedDbProjectService");
  }

  /** Without a preview the project is as good as with one: failures are only noted. */
  async updatePreviewImage(project: Project): Promise<void> {
    if (!project.isComposer2Project()) throw new UnsupportedOperationError("NOT YET IMPLEMENTED!");
    try {
      const image = await createPreviewImage(project);
      if (image) await database.putPreviewImage(image);
    } catch (error) {
      const text = `Creation and/or storage of preview image for project '${project.getId()}' failed.`;
      console.warn(text, error);
    }
  }
}
