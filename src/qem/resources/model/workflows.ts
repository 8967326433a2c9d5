import { get } from "../../core/ajax";
import { paths } from "../../core/paths";

/** What happens by itself to designs of a theme. */
export const WorkflowStep = {
  AUTO_APPLY_FIRST_LAYOUT: "AUTO_APPLY_FIRST_LAYOUT",
  /** The theme of the design can't be changed. */
  LOCK_THEME: "LOCK_THEME",
} as const;
export type WorkflowStep = (typeof WorkflowStep)[keyof typeof WorkflowStep];

/** Steps by the URI of their theme's package. */
export type ThemeWorkflows = Readonly<Record<string, readonly WorkflowStep[]>>;

export const workflowRetriever = {
  loadWorkflows(): Promise<ThemeWorkflows> {
    return get(paths.design.workflows, { local: true });
  },
};
