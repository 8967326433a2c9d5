export * from "../portfolio";
export * from "../ui/options";
