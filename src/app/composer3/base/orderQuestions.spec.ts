import { beforeAll, expect, it } from "vitest";
import { type ValidationCheck, Validator } from "@/composer/composition/Validator";
import { addPicture, addText, createBook, useTestFont } from "@/composer/testing/designs";
import { acceptsAll, getPageOf } from "./orderQuestions";

beforeAll(() => useTestFont());

it("asks about what fails until the user declines, and about each empty page once", async () => {
  const book = createBook();
  const pages = book.getPages();
  for (const page of pages) addPicture(page, [100, 50, 80, 40]);
  pages[1].getPictureElements()[0].setPicture(null);
  pages[3].removeElements(pages[3].getPageElements());
  addText(pages[4], [100, 50, 80, 40], "");

  const asked: string[] = [];
  const question = (checks: ValidationCheck[], isAccepted = true) => ({
    checks,
    ask: async (validator: Validator) => {
      for (const { check, source } of validator.getFailures())
        asked.push(`${check} ${pages.indexOf(getPageOf(source)!)}`);
      return isAccepted;
    },
  });
  const questions = [
    question(["TextOutsidePage"]),
    question(["EmptyPicture"]),
    question(["EmptyPage", "EmptyPicture"]),
    question(["EmptyText"], false),
    question(["EmptyText"]),
  ];
  const validate = async (filterChecks: readonly ValidationCheck[]) =>
    book.validate(new Validator({ filterChecks }));
  expect(await acceptsAll(questions, validate)).toBe(false);
  expect(asked).toEqual(["EmptyPicture 1", "EmptyPage 3", "EmptyText 4"]);
});
