import jQuery from "jquery";
import { loadRetry } from "./core/async/load-retry";
import { config } from "./core/config";
import { nextTask, waitAtMost } from "./core/defer";
import { FontDef, FontRegistry, fontRegistry } from "./core/fonts";
import { Insets } from "./core/geometry";
import { ListenerList } from "./core/listener-list";
import { formatter } from "./core/text/format";
import {
  isMessagePresent,
  localizedMessages,
  message,
  messages,
  setLocale,
  setMessages,
} from "./core/text/messages";
import * as string from "./core/text/string";
import { publish } from "./publish";
import { get } from "./ui/component";
import { Dialog } from "./ui/popup/dialog";
import { holdsWork, layers } from "./ui/popup/layers";
import { findFields, tabStaysIn } from "./ui/popup/tab-stops";
import { sizeMonitor } from "./ui/size-monitor";

// What the first screen needs of the toolkit. The rest comes right behind that screen.

// The older screen framework, which loads later, uses the same copy of the DOM library.
Object.assign(globalThis, { jQuery, $: jQuery });

Object.defineProperty(publish("nuvel", {}), "messages", {
  enumerable: true,
  get: () => messages,
  set: setMessages,
});
publish("nuvel", {
  config,
  FontDef,
  FontRegistry,
  fontRegistry,
  formatter,
  Insets,
  isMessagePresent,
  ListenerList,
  loadRetry,
  localizedMessages,
  message,
  nextTask,
  setLocale,
  setMessages,
  string,
  waitAtMost,
} satisfies Partial<typeof nuvel>);
publish("nuvel.ui", {
  Dialog,
  findFields,
  get,
  holdsWork,
  layers,
  sizeMonitor,
  tabStaysIn,
} satisfies Partial<typeof nuvel.ui>);
