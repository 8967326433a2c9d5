/*
 * Loads the images of backgrounds, taking the larger side of an image as its original size, and
 * hands out one shared instance.
 */
import type { BackgroundImage } from "../../composition/background/BackgroundImage";
import { DesignImageLoader } from "../DesignImageLoader";

export class BackgroundImageLoader extends DesignImageLoader<BackgroundImage> {
  private static readonly instance = new BackgroundImageLoader();

  static getInstance(): BackgroundImageLoader {
    return BackgroundImageLoader.instance;
  }

  protected getOriginalSize(image: BackgroundImage): number {
    return image.getOriginalSize().max();
  }
}
