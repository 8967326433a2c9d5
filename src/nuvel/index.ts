export * as array from "./core/array";
export {
  CancelablePromise,
  CancelablePromiseWrapper,
  promiseCallbacks,
} from "./core/async/cancelable-promise";
export { LoadRetry, loadRetry } from "./core/async/load-retry";
export { ProgressTimeCalculator } from "./core/async/progress-time";
export { Queue, QueueJob } from "./core/async/queue";
export { Thread } from "./core/async/thread";
export { Browser, browser } from "./core/browser";
export { CMYKColor, Color } from "./core/color";
export { Command, CommandGroup, CommandManager } from "./core/commands";
export { Config, config, resource } from "./core/config";
export { Cookies, cookies } from "./core/cookies";
export { CRC32 } from "./core/crc32";
export { Debug } from "./core/debug";
export {
  defer,
  isDestroyed,
  makeGlobal,
  microDefer,
  nextTask,
  queue,
  queueFor,
  tryCall,
  waitAtMost,
} from "./core/defer";
export {
  AlreadyDestroyedError,
  CachedImageError,
  ConfigurationError,
  Exception,
  error,
  FatalError,
  IllegalArgumentError,
  IllegalEnumError,
  IllegalStateError,
  ImageLoadError,
  IOError,
  NotAllowedError,
  NotFoundError,
  NuvelTypeError as TypeError,
  RuntimeException,
  UnsupportedOperationError,
} from "./core/errors";
export { Expression } from "./core/expression";
export { Font, FontDef, FontRegistry, fontRegistry, WebFont } from "./core/fonts";
export { Dimension, Insets, Point, Rectangle } from "./core/geometry";
export { Direction } from "./core/geometry/direction";
export { Orientation } from "./core/geometry/orientation";
export * as html from "./core/html";
export { CachedImage } from "./core/images/cached-image";
export { ImageCache } from "./core/images/image-cache";
export { ImageLoader } from "./core/images/image-loader";
export { LimitedImageCache } from "./core/images/limited-image-cache";
export { ImageScale, Thumbnails } from "./core/images/thumbnails";
export { ListenerList, listOf } from "./core/listener-list";
export * as math from "./core/math";
export {
  abstractMethod,
  inherit,
  NuvelObject as Object,
  nopMethod,
  unsupportedOperation,
} from "./core/object";
export { Range } from "./core/range";
export { getDisplayName, getObjectByName, register } from "./core/registry";
export { Formatter, formatter } from "./core/text/format";
export { LocalizedString } from "./core/text/localized-string";
export {
  getLocale,
  getRawMessage,
  isMessagePresent,
  localizedMessages,
  message,
  messages,
  setLocale,
  setMessages,
} from "./core/text/messages";
export * as string from "./core/text/string";
export * as time from "./core/text/time";
export * as URL from "./core/url";
export { UUID } from "./core/uuid";
export {
  clone,
  deepEquals,
  equals,
  escapeXml,
  fromObjectMap,
  Identifiable,
  stringify,
  toObject,
} from "./core/values";
export * as graphics from "./graphics";
export * as io from "./io";
export * as ui from "./ui";
export * as validation from "./validation/validator";
