import { Injectable } from "@angular/core";
import type { Composition } from "@/composer/composition/Composition";
import type { Frame } from "@/composer/composition/frame/Frame";
import type { PictureElement } from "@/composer/composition/PictureElement";
import { unique } from "@/zirca/array";
import { DesignContentType } from "../core/OnlineDesignContentService";
import { DesignContentSource } from "../leftMenu/DesignContentSource";

@Injectable({ providedIn: "root" })
export class FramesService extends DesignContentSource<DesignContentType.frame> {
  protected readonly contentType = DesignContentType.frame;

  getFrames(): Promise<Frame[]> {
    return this.getContent();
  }

  async getFramesFromCategory(categoryId: string): Promise<Frame[]> {
    return (await this.getCategory(categoryId))?.getFrames() ?? [];
  }

  /** By id: in a reopened design each element has a frame object of its own. */
  getSharedSelectedFrame(elements: readonly PictureElement[]): Frame | null {
    const frame = elements[0]?.getFrame();
    const isShared = elements.every((element) => element.getFrame()?.getId() === frame?.getId());
    return frame && isShared ? frame : null;
  }

  getCurrentlyUsedFrames(composition: Composition): Frame[] {
    return unique(composition.getPictureElements().flatMap((element) => element.getFrame() ?? []));
  }
}
