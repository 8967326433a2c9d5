export { MIN_FONT_SIZE } from "../../composition/text/text-element";
export * from "./backgrounds";
export * from "./elements";
export * from "./gestures";
export * from "./layouts";
export * from "./pages/composition-commands";
export * from "./pages/move-pages-command";
export * from "./pages-command";
export * from "./pictures";
