import { Exception, error } from "@/zirca/errors";

/** An image that could not be loaded. */
@error("CachedImageError")
export class CachedImageError extends Exception {}
