import { loadRetry } from "@/nuvel/core/async/load-retry";
import { LimitedImageCache } from "@/nuvel/core/images/limited-image-cache";

/** Bytes. The application sets what the device can bear. */
const MAX_SIZE = 256 * 1024 * 1024;

/** The decoded images of all older screens. */
export const imageCache = new LimitedImageCache(MAX_SIZE);
loadRetry.onRetry().add(imageCache.removeErrors, imageCache);
