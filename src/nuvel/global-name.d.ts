export * from "./index";
export as namespace nuvel;
