export { ProjectList } from "./project-list";
export { ProjectListItem } from "./project-list-item";
