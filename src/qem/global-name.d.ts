export * from "./index";
export as namespace qem;
