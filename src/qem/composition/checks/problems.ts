import type { Element } from "../elements/element";
import type { PictureElement } from "../elements/picture-element";
import type { Page } from "../page/page";

const { Problem, ProblemType } = nuvel.validation;

/** The keys under which picture elements keep their problems. */
export const PictureProblemType = { CONNECTIVITY: "CONNECTIVITY", QUALITY: "QUALITY" } as const;

export abstract class PageProblem extends Problem {
  constructor(
    private readonly page: Page,
    name: string,
  ) {
    super(nuvel.message(`qem.composition.problem.${name}`));
  }

  getPage(): Page {
    return this.page;
  }
}

export class EmptyPageProblem extends PageProblem {
  constructor(page: Page) {
    super(page, "emptyPage");
  }
}

export class PageWithEmptyPicturesProblem extends PageProblem {
  constructor(page: Page) {
    super(page, "emptyPictures");
  }
}

export class PageWithoutPicturesProblem extends PageProblem {
  constructor(page: Page) {
    super(page, "noPictures");
  }
}

export abstract class ElementProblem<E extends Element = Element> extends Problem {
  constructor(
    private readonly element: E,
    name: string,
    type: nuvel.validation.ProblemType = ProblemType.WARNING,
  ) {
    super(nuvel.message(`qem.composition.problem.${name}`), type);
  }

  getElement(): E {
    return this.element;
  }

  getPage(): Page | null {
    return this.element.getPage();
  }
}

export class ElementErrorProblem extends ElementProblem {
  constructor(element: Element) {
    super(element, element.getType() === "text" ? "textError" : "elementError", ProblemType.ERROR);
  }
}

export class TextOverflowProblem extends ElementProblem {
  constructor(element: Element) {
    super(element, "textOverflow");
  }
}

export abstract class PictureProblem extends ElementProblem<PictureElement> {}

export class PictureQualityProblem extends PictureProblem {
  constructor(element: PictureElement) {
    super(element, "quality");
  }
}

export class PictureConnectivityProblem extends PictureProblem {
  constructor(element: PictureElement) {
    super(element, "connectivity");
  }
}

/** Whether the shop wants to hear nothing of this kind of problem. */
export function isIgnored(problem: nuvel.validation.Problem): boolean {
  const isSet = (name: string) =>
    nuvel.config.getBoolean(`qem.composition.ignoreProblems.${name}`, false);
  if (problem instanceof PageWithEmptyPicturesProblem) return isSet("emptyPictures");
  return problem instanceof PageWithoutPicturesProblem && isSet("pagesWithoutPictures");
}
