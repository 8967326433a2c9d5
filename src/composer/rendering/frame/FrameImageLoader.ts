/*
 * Serves frame images from one shared instance and files every original under size 1024, whatever
 * its real dimensions.
 */
import type { FrameImage } from "../../composition/frame/FrameImage";
import { DesignImageLoader } from "../DesignImageLoader";

export class FrameImageLoader extends DesignImageLoader<FrameImage> {
  private static readonly instance = new FrameImageLoader();

  static getInstance(): FrameImageLoader {
    return FrameImageLoader.instance;
  }

  protected getOriginalSize(): number {
    return 1024;
  }
}
