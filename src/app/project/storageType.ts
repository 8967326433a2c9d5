/** Where a project is kept. */
export const StorageType = qem.project.ProjectService.Type;
export type StorageType = keyof typeof StorageType;
