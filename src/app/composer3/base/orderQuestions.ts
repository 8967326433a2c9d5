import { Page } from "@/composer/composition/Page";
import { PageElement } from "@/composer/composition/PageElement";
import type {
  Validatable,
  ValidationCheck,
  ValidationFailure,
  Validator,
} from "@/composer/composition/Validator";
import type { Composer3Service } from "../core/Composer3Service";

/** Checked before a product of one page is ordered. */
export const SINGLE_PAGE_CHECKS: readonly ValidationCheck[] = [
  "EmptyPage",
  "EmptyText",
  "EmptyPicture",
  "BadPictureQuality",
  "TextOutsidePage",
];

const EMPTINESS_CHECKS: readonly ValidationCheck[] = [
  "EmptyPage",
  "WithoutPictures",
  "EmptyPicture",
];

/** Put to the user before an order, when one of its checks fails. */
export interface OrderQuestion {
  readonly checks: readonly ValidationCheck[];
  /** False ends the order. */
  ask(validator: Validator): Promise<boolean>;
}

/** Tells how many places have no photo yet. */
export function createEmptyPlacesQuestion(
  service: Composer3Service,
  msgKey: string,
): OrderQuestion {
  return {
    checks: ["EmptyPicture"],
    ask: (validator) =>
      service.askInDialog("empty-pages-dialog", {
        msgKey,
        emptyPagesCount: validator.getFailures().length,
      }),
  };
}

/** Asks in turn. Whoever has accepted that a page stays empty isn't told of it by the next question. */
export async function acceptsAll(
  questions: readonly OrderQuestion[],
  validate: (checks: readonly ValidationCheck[]) => Promise<Validator>,
): Promise<boolean> {
  const acceptedPages = new Set<Page | null>();
  const isEmptiness = ({ check }: ValidationFailure) => EMPTINESS_CHECKS.includes(check);
  for (const question of questions) {
    const validator = await validate(question.checks);
    const empty = validator.getFailures().filter(isEmptiness);
    validator.removeFailures(empty.filter(({ source }) => acceptedPages.has(getPageOf(source))));
    if (!validator.hasFailures()) continue;
    if (!(await question.ask(validator))) return false;
    for (const { source } of empty) acceptedPages.add(getPageOf(source));
  }
  return true;
}

export function getPageOf(source: Validatable): Page | null {
  if (source instanceof PageElement) return source.getPage();
  return source instanceof Page ? source : null;
}
