import { expect, it, vi } from "vitest";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { ProjectMessages } from "../../project/ProjectMessages";
import { ProjectService } from "../../project/ProjectService";
import { LoaderService } from "../../services/LoaderService";
import { renderWidgets } from "../../shared/testing/widgets";
import { stub } from "../../testing/stub";
import { ProductAndProjectTitleComponent } from "./ProductAndProjectTitleComponent";

it("a saved project takes a new title only when its storage has", async () => {
  let name: string | null = "Été";
  const item = stub<CompositionCartItem>({
    getProjectName: () => name,
    setProjectName(title) {
      name = title;
    },
    getProductName: () => "Toile",
    getStorageProject: () =>
      stub<qem.project.Project>({
        getDescriptor: () =>
          stub<qem.project.ProjectDescriptor>({
            getLastModified: () => 0,
            getName: () => "Été",
            getProjectServiceType: () => "ONLINE",
          }),
      }),
  });
  const updateProjectName = vi.fn().mockRejectedValueOnce(new Error("Offline"));
  const ensureLogin = vi.fn(async () => true);
  const failureToast = vi.fn();
  const loader = stub<LoaderService>({ showC3Loader() {}, hideLoader: vi.fn() });
  const { screen, fixture } = renderWidgets(ProductAndProjectTitleComponent, {
    providers: [
      {
        provide: ProjectService,
        useValue: stub<ProjectService>({ updateProjectName, ensureLogin }),
      },
      { provide: ProjectMessages, useValue: stub<ProjectMessages>({ failureToast }) },
      { provide: LoaderService, useValue: loader },
    ],
  });
  fixture.componentRef.setInput("cartItem", item);

  const failing = screen.saveProjectTitle("Hiver");
  expect(screen.displayProjectTitle).toBe("Hiver");
  await expect(failing).rejects.toThrow("Offline");
  expect(screen.displayProjectTitle).toBe("Été");
  expect(loader.hideLoader).toHaveBeenCalled();
  expect(failureToast).toHaveBeenCalledOnce();

  ensureLogin.mockResolvedValueOnce(false);
  await screen.saveProjectTitle("Printemps");
  expect(name).toBe("Été");

  await screen.saveProjectTitle(" Automne ");
  expect([name, screen.displayProjectTitle]).toEqual([" Automne ", "Automne"]);
});
