import type { ListenerList } from "@/nuvel/core/listener-list";

export const ProjectServiceType = {
  /** On the platform server. */
  ONLINE: "ONLINE",
  /** The older editor's projects on the device. */
  OFFLINE: "OFFLINE",
  /** The newer editor's projects on the device. */
  TENZO_OFFLINE: "TENZO_OFFLINE",
  /** Both kinds on the device, for listing alone. */
  HYBRID_OFFLINE: "HYBRID_OFFLINE",
} as const;
export type ProjectServiceType = (typeof ProjectServiceType)[keyof typeof ProjectServiceType];

/** What all services that keep saved projects have in common, wherever they keep them. */
export interface ProjectService {
  getType(): ProjectServiceType;
  canImportExportProjects(): boolean;
  onProjectDeleted(): ListenerList<string>;
  onProjectsUpdated(): ListenerList<null>;
}
