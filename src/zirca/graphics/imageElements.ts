/*
 * Creates image elements, starts their loading and turns the load and error events into a promise.
 * Images come from constructImage, so they may be of a host's own type; createEmptyImage gives
 * those the listener methods that waitForImage relies on. Listeners and crossOrigin are set before
 * the address, because setting the address starts the request.
 */
import { Cancel, type CancelToken } from "../async";
import type { URI } from "../URI";
import { constructImage } from "./hostTypes";
import type { ImageOptions } from "./imageOptions";

/** Completes with the image once it has loaded. An SVG image may be without a size of its own. */
export function waitForImage(
  image: HTMLImageElement,
  cancelToken?: CancelToken | null,
): Promise<HTMLImageElement> {
  const isUsable = () =>
    (image.naturalWidth > 0 && image.naturalHeight > 0) || /\.svg$/i.test(image.src);

  return new Promise((resolve, reject) => {
    // An image without an address also reports itself complete, so it goes on to wait for events.
    // That lets loadImageFromURI call this before it sets src.
    if (image.complete && image.src) {
      if (isUsable()) resolve(image);
      else reject(new Error("Image is complete but has empty size"));
      return;
    }
    // Every outcome removes both listeners, so a later load of the same element does not reach
    // this promise.
    const finish = () => {
      image.removeEventListener("load", handleLoad);
      image.removeEventListener("error", handleError);
    };
    const handleLoad = () => {
      finish();
      if (isUsable()) resolve(image);
      else reject(new Error(`Image '${image.src}' has finished loading but has empty size`));
    };
    const handleError = () => {
      finish();
      reject(new Error(`Unable to load image '${image.src}'`));
    };
    image.addEventListener("load", handleLoad);
    image.addEventListener("error", handleError);
    // The token's promise fulfils with the reason, which becomes the rejection here. A cancel that
    // comes after the image has settled changes nothing.
    void cancelToken?.promise.then((reason) => {
      finish();
      reject(reason);
    });
  });
}

export function loadImageFromURI(
  uri: string | URI,
  options?: ImageOptions,
): Promise<HTMLImageElement> {
  const image = createEmptyImage(options);
  const loading = waitForImage(image, options?.cancelToken);
  image.src = String(uri);
  return loading.catch((reason) => {
    // Stops the download.
    if (reason instanceof Cancel) image.src = "";
    // Thrown again so that the caller still sees the cancel or the failure.
    throw reason;
  });
}

/**
 * Returns at once, without waiting or heeding the cancel token; the image can be passed to
 * waitForImage afterwards.
 */
export function startImage(uri: string | URI, options?: ImageOptions): HTMLImageElement {
  const image = createEmptyImage(options);
  image.src = String(uri);
  return image;
}

export function createEmptyImage(options?: ImageOptions): HTMLImageElement {
  const image = constructImage();
  if (!image.addEventListener || !image.removeEventListener) addListenerRegistry(image);
  if (options?.crossOrigin) image.crossOrigin = options.crossOrigin;
  return image;
}

/** For images of a host without a document, which know one handler an event. */
function addListenerRegistry(image: HTMLImageElement): void {
  type Listener = (event: unknown) => void;
  // Each image has its own registry, and a set keeps a listener that is added twice from being
  // called twice.
  const registry = new Map<string, Set<Listener>>();
  const callAll = (type: string) => (event: unknown) => {
    // A listener may remove itself while it runs, as those of waitForImage do; iterating a set
    // allows that.
    for (const listener of registry.get(type) ?? []) listener(event);
  };
  Object.assign(image, {
    addEventListener(type: string, listener: Listener): void {
      registry.set(type, (registry.get(type) ?? new Set()).add(listener));
    },
    removeEventListener(type: string, listener: Listener): void {
      registry.get(type)?.delete(listener);
    },
    onload: callAll("load"),
    onerror: callAll("error"),
  });
}
