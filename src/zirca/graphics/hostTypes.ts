import { UnsupportedOperationError } from "../errors";

export type ImageType = new () => HTMLImageElement;
export type CanvasType = new () => HTMLCanvasElement;
export type CanvasContext2DType = new () => CanvasRenderingContext2D;
export interface ImageDataType {
  new (width: number, height: number): ImageData;
  new (data: ImageDataArray, width: number, height?: number): ImageData;
}

// Hosts without a document bring image and canvas types of their own.
let customImageType: ImageType | null = null;
let imagePreprocessor: ((image: HTMLImageElement) => void) | null = null;
let imageFactory: (() => HTMLImageElement) | null = null;
let customCanvasType: CanvasType | null = null;
let customContext2DType: CanvasContext2DType | null = null;
let customImageDataType: ImageDataType | null = null;

/** The preprocessor is applied to every new image. */
export function setCustomImageType(
  imageType: ImageType | null,
  preprocessor: ((image: HTMLImageElement) => void) | null = null,
): void {
  customImageType = imageType;
  imagePreprocessor = imageType && preprocessor;
}

export function resetCustomImageType(): void {
  setCustomImageType(null);
}

/** Takes the class of the factory's images as the image type. */
export function setImageFactory(factory: (() => HTMLImageElement) | null): void {
  const type = factory && (factory().constructor as ImageType);
  imageFactory = factory;
  setCustomImageType(type);
}

export function resetImageFactory(): void {
  setImageFactory(null);
}

export function setCustomCanvasTypes(
  canvasType: CanvasType | null,
  context2DType: CanvasContext2DType | null,
  imageDataType: ImageDataType | null,
): void {
  customCanvasType = canvasType;
  customContext2DType = context2DType;
  customImageDataType = imageDataType;
}

export function resetCustomCanvasTypes(): void {
  setCustomCanvasTypes(null, null, null);
}

/** Takes the classes of the factory's canvas, of its 2D context and of its image data. */
export function setCanvasFactory(factory: (() => HTMLCanvasElement) | null): void {
  if (factory === null) {
    resetCustomCanvasTypes();
    return;
  }
  const canvas = factory();
  canvas.width = 8;
  canvas.height = 8;
  const context = canvas.getContext("2d")!;
  setCustomCanvasTypes(
    canvas.constructor as CanvasType,
    context.constructor as CanvasContext2DType,
    context.getImageData(0, 0, 1, 1).constructor as ImageDataType,
  );
}

export function resetCanvasFactory(): void {
  setCanvasFactory(null);
}

/** Undefined where there is none, as in a worker. */
export function findImageType(): ImageType | undefined {
  return customImageType ?? globalThis.HTMLImageElement;
}

export function findCanvasType(): CanvasType | undefined {
  return customCanvasType ?? globalThis.HTMLCanvasElement;
}

export function findCanvasContext2DType(): CanvasContext2DType | undefined {
  return customContext2DType ?? globalThis.CanvasRenderingContext2D;
}

export function findImageDataType(): ImageDataType | undefined {
  return customImageDataType ?? globalThis.ImageData;
}

export function getImageType(): ImageType {
  return demand(findImageType(), "image");
}

export function getCanvasType(): CanvasType {
  return demand(findCanvasType(), "canvas");
}

export function getCanvasContext2DType(): CanvasContext2DType {
  return demand(findCanvasContext2DType(), "canvas 2D context");
}

export function getImageDataType(): ImageDataType {
  return demand(findImageDataType(), "image data");
}

function demand<T>(type: T | undefined, name: string): T {
  if (type === undefined) throw new UnsupportedOperationError(`No ${name} implementation found`);
  return type;
}

/** A new image, made by whatever the host offers. */
export function constructImage(): HTMLImageElement {
  const type = getImageType();
  if (type !== customImageType) return imageFactory ? imageFactory() : new Image();
  const image = new type();
  imagePreprocessor?.(image);
  return image;
}

/** A new canvas of the document, or of the type that the host brought. */
export function constructCanvas(width: number, height: number): HTMLCanvasElement {
  const type = getCanvasType();
  const canvas = type === customCanvasType ? new type() : document.createElement("canvas");
  canvas.width = width;
  canvas.height = height;
  return canvas;
}
