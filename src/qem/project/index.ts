export { ProjectError, ProjectTransformation } from "./errors";
export { database, IndexedDbProjectService } from "./indexed-db-project-service";
export { OnlineProjectService } from "./online-project-service";
export { createPreviewImage } from "./preview-image";
export { Project } from "./project";
export { ProjectDescriptor } from "./project-descriptor";
export { ProjectService } from "./project-service";
export * as progress from "./project-upload";
export { RawProjectAnalyzer } from "./raw-project";
