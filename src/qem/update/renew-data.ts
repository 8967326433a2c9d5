/*
 * Replaces what is held in memory after an update and marks the projects accordingly. The order
 * matters: caches are emptied and the portfolio loaded again before projects are validated,
 * because their products are looked up in it. Listeners outside are told last.
 */
import { getOptCompositionModel } from "../core/composition-model";
import { localPortfolioLoader } from "../portfolio/local-loader";
import { portfolio } from "../portfolio/portfolio";
import type { Project } from "../project/project";
import type { ProjectService } from "../project/project-service";
import { resources } from "../resources/loader";
import { onDataRenewed } from "./data-renewed";
import { projectValidator } from "./project-validator";

/** Reads everything anew that was read from the old offline data. */
export async function renewData(validateProjects: () => Promise<void>): Promise<void> {
  console.log("Clearing local portfolio cache...");
  // Emptied before the portfolio loads again, which could otherwise be served from the old
  // entries.
  localPortfolioLoader.clear();
  await portfolio.clear().load();
  console.log("Clearing local resources cache...");
  await resources.clearCache();
  console.log("Validating projects...");
  // A failure here is just logged, whereas one in the steps above rejects and makes the update
  // fail.
  await validateProjects().catch((error) => {
    console.warn(
      "Validation of projects after update has failed! (Update will be continued, though.)",
      error,
    );
  });
  getOptCompositionModel()?.compositionService.clearCompositionTemplateCache();
  // Listeners may read again at once, so this has to follow all the clearing.
  onDataRenewed.trigger();
}

/** Marks the projects that can no longer be opened, and those that can be again. */
export async function markProjects(
  projects: readonly Project[],
  service: ProjectService,
): Promise<void> {
  // The projects are checked side by side. One failure rejects the whole, but the others that have
  // begun still go on.
  await Promise.all(
    projects.map(async (project) => {
      const result = await projectValidator.checkProject(project);
      if (result.isValid()) {
        // A project that is marked as available already needs no change.
        if (!project.getDescriptor().isAvailable()) await service.setProjectAvailable(project);
        return;
      }
      console.log(
        `Setting project (ID=${project.getId()}) to unavailable. Reason: ${result.getProblems()}`,
      );
      await service.setProjectUnavailable(project);
    }),
  );
}
