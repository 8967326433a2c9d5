export * from "./backgrounds";
export * from "./elements";
export * from "./gestures";
export * from "./layouts";
export * from "./pages/composition-commands";
export * from "./pages/move-pages-command";
export * from "./pages-command";
export * from "./pictures";
