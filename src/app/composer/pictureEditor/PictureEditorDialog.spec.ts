import { beforeAll, describe, expect, it, onTestFinished } from "vitest";
import "../../shared/directives/nuvelDialog";
import "../../shared/filters/filters";
import { addTemplates } from "../../services/templateCache";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import { listAspectRatios } from "./aspectRatios";
import "./Cropper";
import "./PictureEditorDialog";
import type { PictureEditorDialog } from "./PictureEditorDialog";
import { PictureEditorService } from "./PictureEditorService";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));

beforeAll(() => qem.loadLateScript());

/** A photo of 3:2 in an upright frame of 3:4. */
function openPhoto(adaptCropperTargetSize = false) {
  const picture = new qem.composition.PictureElement({
    position: new nuvel.Point(0, 0),
    size: new nuvel.Dimension(90, 120),
  });
  const canvas = Object.assign(document.createElement("canvas"), { width: 600, height: 400 });
  picture.setPicture(new nuvel.io.URLPicture(canvas.toDataURL(), new nuvel.Dimension(600, 400)));

  const service = new PictureEditorService();
  const { compile, $rootScope } = startOlderFramework({ PictureEditorService: service });
  const { scope, element } = compile(
    "<picture-editor-dialog nuvel-dialog></picture-editor-dialog>",
  );
  onTestFinished(() => scope.$destroy());
  const edited = new qem.picedit.EditablePictureWrapper(picture);
  edited.setCropping(null);
  service.openPictureEditor({ picture: edited, adaptCropperTargetSize });
  const dialog = element.controller("pictureEditorDialog") as PictureEditorDialog;
  const cropTo = (ratio: number) => {
    dialog.openFilterSection("crop");
    dialog.currentAspectRatio = String(ratio);
    dialog.setAspectRatioToCropper();
    $rootScope.$digest();
  };
  const getEdits = () => ({
    filters: qem.picedit.Filters.fromObject(edited.getFilters()).map(({ type }) => type),
    height: edited.getCropping()?.toRectangle(new nuvel.Dimension(600, 400)).getHeight(),
  });
  return { dialog, cropTo, getEdits };
}

describe("the picture editor", () => {
  it("writes the sections that were applied, and only on OK", () => {
    const { dialog, cropTo, getEdits } = openPhoto();
    cropTo(16 / 9);
    dialog.applyFilter();
    dialog.openFilterSection("effects");
    dialog.selectFilter("Sepia");
    dialog.applyFilter();
    dialog.openFilterSection("effects");
    expect(dialog.selectedFilter).toBe("Sepia");
    dialog.selectFilter("Warmer");
    dialog.back();
    cropTo(1);
    dialog.back();
    expect(dialog.currentAspectRatio).toBe(String(16 / 9));
    expect(getEdits()).toEqual({ filters: [], height: undefined });

    dialog.apply();
    expect(getEdits()).toEqual({ filters: ["sepia", "adjust"], height: expect.closeTo(337.5, 0) });
  });

  it("can be reset once a crop has been applied", () => {
    const { dialog, cropTo, getEdits } = openPhoto();
    cropTo(0);
    expect([dialog.imageDirty, dialog.cropper?.isAspectRatioLock()]).toEqual([false, false]);
    dialog.applyFilter();
    expect(dialog.imageDirty).toBe(true);
    dialog.resetChanges();
    dialog.apply();
    expect([dialog.imageDirty, getEdits().height]).toEqual([false, undefined]);
  });

  it.each([
    ["a frame keeps its format", false, 3 / 4],
    ["a print turns with its photo", true, 4 / 3],
  ])("starts locked, and %s", (_, adapts, ratio) => {
    const { dialog } = openPhoto(adapts);
    expect(dialog.currentAspectRatio).toBe(String(ratio));
    expect(dialog.cropper?.isAspectRatioLock()).toBe(true);
  });

  it.each([
    ["a frame", false, [false, true, true]],
    ["a print, which turns with it", true, [false, false, true]],
  ])("tells which crops will be trimmed in %s", (_, adapts, trimmed) => {
    const { dialog, cropTo } = openPhoto(adapts);
    const isTrimmed = (ratio: number) => {
      cropTo(ratio);
      return dialog.isCroppingTrimmed;
    };
    expect([3 / 4, 4 / 3, 16 / 9].map(isTrimmed)).toEqual(trimmed);
  });
});

it.each([
  [1.495, "1.5", 2],
  [1.49, "1.49", 8],
  [2, "2", 2],
])("lists a crop box of %s as %s, at place %s", (ratio, current, place) => {
  const choice = listAspectRatios(ratio);
  expect([choice.current, Object.keys(choice.labels).indexOf(current)]).toEqual([current, place]);
});
