import type { Page } from "@playwright/test";
import { openInContainer } from "./container";
import { expect, test } from "./test";

// The real bridge scripts on the stand-in containers, driven as the editors and the checkout drive them.

/** Chooses the upright photo of a folder, and saves a design with it and a text. Returns the project's id. */
async function saveDesign(page: Page): Promise<string> {
  const picked = await page.evaluateHandle(() => {
    let pictures: nuvel.io.Picture[] = [];
    qem.io.fileSystem.on("change", (_, added: nuvel.io.Picture[], chunk: number) => {
      pictures = [...(chunk > 1 ? pictures : []), ...added];
    });
    const selector = qem.io.fileSystem.getFileSelector().getElement();
    selector.style.cssText = "position: fixed; inset: 0; z-index: 9999";
    document.body.append(selector);
    return () => pictures;
  });
  await page.locator(".folder-name", { hasText: "Vacances" }).click();
  await expect.poll(() => picked.evaluate((get) => get().length)).toBe(4);

  return picked.evaluate(async (getPictures) => {
    document.querySelector(".file-selector")?.remove();
    await qem.loadLateScript();
    const { Layer, PictureElement, TextElement } = qem.composition;
    const item = new qem.cart.CompositionCartItem(
      0,
      await qem.portfolio.portfolio.loadProduct(1006),
    );
    const [sheet] = (await item.createComposition()).getPages();
    const place = { position: new nuvel.Point(80, 80), size: new nuvel.Dimension(60, 40) };
    const frame = new PictureElement(place);
    frame.setPicture(getPictures()[2]);
    const html = TextElement.createHTML({ text: "Été" });
    const text = new TextElement({ ...place, text: html, isCreatedByClient: true });
    sheet.setLayers([new Layer(undefined, [frame, text])]);
    const store = qem.runtime.Runtime.get().getOfflineProjectService()!;
    return (await store.createProjectFromCartItem("Plage", "", item)).getId();
  });
}

const listProjects = (page: Page) =>
  page.evaluate(async () => {
    const store = qem.runtime.Runtime.get().getOfflineProjectService()!;
    return (await store.findProjects()).map((descriptor) => descriptor.getName());
  });

for (const kind of ["phone", "osx", "windows"] as const) {
  test.describe(`in the container ${kind}`, () => {
    const open = (page: Page) => openInContainer(page, kind, { operationMode: "online" });

    test("a design is saved, reopened after a restart, and ordered at the third try", async ({
      page,
    }) => {
      await open(page);
      const id = await saveDesign(page);
      await page.reload();
      await page.waitForFunction("vrxApp.initialized");

      const outcome = await page.evaluate(async (projectId) => {
        const store = qem.runtime.Runtime.get().getOfflineProjectService()!;
        const project = await store.loadProject(projectId);
        const design = (await project.loadComposition())!;
        const taken = design.getPictures()[0].getDimension().toString();
        const [text] = design.getTextElements();
        const image = (await text.loadImage(300)).element;
        const context = new OffscreenCanvas(300, 200).getContext("2d")!;
        context.drawImage(image, 0, 0);

        const cart = new qem.cart.Cart();
        cart.addItem(project.getCartItem());
        const tries = [];
        for (const mishap of ["fail", "cancel", "release"] as const) {
          window.standInDevice.controls[mishap]("transfer");
          tries.push(
            await cart.upload().then(
              () => "uploaded",
              () => "failed",
            ),
          );
          if (tries.at(-1) === "uploaded") break;
        }
        const [ordered] = (await qem.cart.cartService.loadCart()).getItems();
        const [photo] = ordered.getPictures();

        // What lies on the server comes back onto the device, and can go up again from there.
        const copy = await store.createProjectFromCartItem("Copie", "", ordered);
        const downloads = (await copy.loadComposition())!.getLocalPictureIds().length;
        await new qem.cart.Cart([copy.getCartItem()]).upload();
        return {
          downloads,
          preview: (await store.findPreviewImageUrl(project.getDescriptor())).slice(0, 23),
          taken,
          hasInk: context.getImageData(0, 0, 300, 200).data.some((value) => value > 0),
          tries,
          photo: [photo.getName(), photo.getOrientation(), photo.getDimension().getWidth() < 2400],
        };
      }, id);
      expect(outcome).toEqual({
        downloads: 2,
        preview: "data:image/jpeg;base64,",
        taken: "2400x1600",
        hasInk: true,
        tries: ["failed", "failed", "uploaded"],
        photo: ["IMG_1007.jpg", 6, true],
      });
    });

    test("a popup ends at its trigger, or when the user closes it", async ({ page }) => {
      await open(page);
      const show = (state: string) =>
        page.evaluate((query) => {
          const popup = qem.runtime.Runtime.get().getPopupWindow();
          const triggers = { successTrigger: ".*success", failureTrigger: ".*failure" };
          const url = `${location.origin}/external/result?state=${query}`;
          popup.open(url, new nuvel.Dimension(300, 300), null, triggers);
          return new Promise((resolve) => {
            popup.onPopupClosedByTrigger().add(resolve);
            popup.onPopupClosedByUser().add(resolve);
          });
        }, state);
      expect([await show("success"), await show("failure")]).toEqual([true, false]);
      const closed = show("undecided");
      await page.getByRole("button", { name: "Fermer la fenêtre" }).click();
      expect(await closed).toBeNull();
    });

    test("an update that fails or is cut off can be tried again", async ({ page }) => {
      await page.route("**/qem/client/check*", () => {});
      const { publishChange } = await open(page);
      await publishChange();
      const statuses = await page.evaluate(async () => {
        const { controls, network } = window.standInDevice;
        const service = qem.runtime.Runtime.get().getUpdateService();
        const run = async (mishap: () => void) => {
          const waiting = [mishap];
          const update = (await service.check())!;
          await service
            .apply(update, (share) => share > 0 && waiting.pop()?.())
            .catch(() => undefined);
          controls.release("update");
          return update.getStatus();
        };
        return [
          await run(() => controls.fail("update")),
          await run(() => network.setConnection("none")),
        ];
      });
      await page.evaluate(() => window.standInDevice.network.setConnection("wifi"));
      // The phone goes on by itself once it is online again.
      if (kind !== "phone") {
        expect(statuses).toEqual(["FAILED", "FAILED"]);
        await page.evaluate(async () => {
          const service = qem.runtime.Runtime.get().getUpdateService();
          await service.apply((await service.check())!);
        });
      } else expect(statuses).toEqual(["FAILED", "PAUSED_DUE_TO_CONNECTIVITY"]);
      const getApplied = () =>
        qem.runtime.Runtime.get().getUpdateService().getLastAppliedTimestamp();
      await expect.poll(() => page.evaluate(getApplied)).toBeGreaterThan(Date.now() - 600_000);
    });

    if (kind === "phone") return;

    test("a project is exported and imported; a damaged export is refused", async ({ page }) => {
      await open(page);
      const id = await saveDesign(page);
      const download = page.waitForEvent("download");
      await page.evaluate(
        (projectId) =>
          qem.runtime.Runtime.get().getOfflineProjectService()!.exportProject(projectId),
        id,
      );
      const importFile = async (
        file: string | { name: string; mimeType: string; buffer: Buffer },
      ) => {
        page.once("filechooser", (chooser) => chooser.setFiles(file));
        return page.evaluate(() => {
          const store = qem.runtime.Runtime.get().getOfflineProjectService()!;
          return store.importProject().then(() => "imported", String);
        });
      };
      expect(await importFile(await (await download).path())).toBe("imported");
      const damaged = { name: "a.photoproject", mimeType: "text/plain", buffer: Buffer.from("{") };
      expect(await importFile(damaged)).toContain("is damaged");
      expect(await listProjects(page)).toEqual(["Plage", "Plage"]);
    });
  });
}

test("a device's project outlives a lost photo, and is not half deleted without its file", async ({
  page,
}) => {
  await openInContainer(page, "windows");
  const id = await saveDesign(page);
  const outcome = await page.evaluate(async (projectId) => {
    const { files, gallery } = window.standInDevice;
    const store = qem.runtime.Runtime.get().getOfflineProjectService()!;
    const project = await store.loadProject(projectId);
    const saving = store.saveProject(project) as qem.progress.StepwiseProgress;
    saving.onStep().add(({ step }) => step?.id === "finalizeSaveProject" && void saving.cancel());
    const lateCancel = await saving.then(() => "saved", String);
    const before = await store.loadProjectRaw(projectId);
    await gallery.disk.remove("Vacances/IMG_1007.jpg");
    const getCode = (error: unknown) => (error as qem.project.ProjectError).getCode();
    const savingCode = await store.saveProject(project).catch(getCode);
    const isKept = before === (await store.loadProjectRaw(projectId));
    await files.remove(`projects/${projectId}.json`);
    const deletionCode = await store.deleteProject(projectId).catch(getCode);
    return [lateCancel, savingCode, isKept, deletionCode];
  }, id);
  expect(outcome).toEqual(["saved", "PROJECT_HAS_ELEMENT_ERRORS", true, "PROJECT_FILE_NOT_FOUND"]);
  expect(await listProjects(page)).toHaveLength(1);
});
