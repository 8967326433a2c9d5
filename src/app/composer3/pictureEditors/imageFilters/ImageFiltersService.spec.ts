import { TestBed } from "@angular/core/testing";
import { expect, it, vi } from "vitest";
import { createPicture } from "@/composer/testing/designs";
import { EditablePicture } from "@/picture/EditablePicture";
import { createService } from "../../leftMenu/testing/services";
import { AdjustmentFiltersService } from "../colorCorrection/AdjustmentFiltersService";
import { ImageFiltersService } from "./ImageFiltersService";

const tagsOf = (picture: EditablePicture) =>
  picture
    .getFilters()
    .getAll()
    .map((filter) => filter.getTag());

function open(answer = false) {
  const askInDialog = vi.fn().mockResolvedValue(answer);
  const service = createService(ImageFiltersService, { askInDialog });
  const adjustments = TestBed.inject(AdjustmentFiltersService);
  const picture = new EditablePicture(createPicture());
  const filter = service.defaultFilters.find((preset) => preset.getTag() === "sepia") ?? null;
  return {
    service,
    picture,
    askInDialog,
    applySepia: () =>
      service.applyFilter(picture, { filter, name: "sepia", previewImageDataUrl: "" }),
    brighten: (by: number) =>
      adjustments.applyColorCorrection(
        picture,
        adjustments.createDefaultColorCorrection().setOption("brightness", by),
      ),
  };
}

it.each([
  ["replaces a correction without effect unasked", 0, false, 0, ["sepia"]],
  ["replaces a correction with consent", 20, true, 1, ["sepia"]],
  ["leaves a correction without consent", 20, false, 1, ["color-correction"]],
])("a look %s", async (_, brightness, answer, questions, expected) => {
  const { picture, askInDialog, applySepia, brighten } = open(answer);
  brighten(brightness);
  await applySepia();
  expect(askInDialog).toHaveBeenCalledTimes(questions);
  expect(tagsOf(picture)).toEqual(expected);
});

it("reset takes the look off a reopened picture and keeps its correction", async () => {
  const { service, picture, applySepia, brighten } = open();
  await applySepia();
  brighten(20);
  const reopened = EditablePicture.fromJSON(picture.toJSON());
  expect(service.getActiveFilterTag(reopened)).toBe("sepia");
  await service.revertFilters(reopened);
  expect(tagsOf(reopened)).toEqual(["color-correction"]);
});
