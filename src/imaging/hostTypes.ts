import {
  type CanvasContext2DType,
  type CanvasType,
  type ImageDataType,
  type ImageType,
  setCustomCanvasTypes,
  setCustomImageType,
} from "@/zirca/graphics";
import { isWorkerThread } from "@/zirca/worker/threads";

/** The types of a canvas library, which a process without a page has in its global scope. */
export interface GraphicsHost {
  readonly Canvas?: CanvasType;
  readonly CanvasRenderingContext2D?: CanvasContext2DType;
  readonly ImageData?: ImageDataType;
  readonly Image?: ImageType;
}

export function isHeadless(): boolean {
  return typeof window === "undefined" && !isWorkerThread();
}

/** Makes the graphics functions use the types that the host has. */
export function registerHostTypes(host: GraphicsHost): void {
  const { Canvas, CanvasRenderingContext2D = null, ImageData = null, Image } = host;
  if (Canvas) setCustomCanvasTypes(Canvas, CanvasRenderingContext2D, ImageData);
  if (Image) setCustomImageType(Image);
}
