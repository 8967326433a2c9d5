export * from "../project";
export * from "../ui/project-list";
