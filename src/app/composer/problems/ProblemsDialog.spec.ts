import { beforeAll, expect, it, onTestFinished, vi } from "vitest";
import "../../shared/directives/nuvelDialog";
import "../../shared/filters/filters";
import { addTemplates } from "../../services/templateCache";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import "./ProblemsDialog";

addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }));
beforeAll(() => qem.loadLateScript());

/** Checks a design whose one element has this error. */
function check(error: string | null) {
  const { PictureElement, validation } = qem.composition;
  const frame = new PictureElement({
    position: new nuvel.Point(0, 0),
    size: new nuvel.Dimension(9, 9),
  });
  vi.spyOn(frame, "getError").mockReturnValue(error);
  const editor = new qem.composer.Editor();
  vi.spyOn(editor, "getProblems").mockReturnValue([new validation.ElementErrorProblem(frame)]);
  const composer = {
    editor,
    problemsDialogListeners: new nuvel.ListenerList<boolean>(),
    problemsDialogClosed: vi.fn(),
  };
  const { scope, element } = startOlderFramework({ ComposerService: composer }).compile(
    "<problems-dialog nuvel-dialog></problems-dialog>",
  );
  onTestFinished(() => {
    scope.$destroy();
    editor.destroy();
  });
  composer.problemsDialogListeners.trigger(true);
  scope.$digest();
  element.find(".bottom-bar > :last-child")[0].click();
  nuvel.ui.get(element[0], nuvel.ui.Dialog)!.dismiss();
  return composer.problemsDialogClosed.mock.calls;
}

it.each([
  ["MISSING_FONT", true],
  [null, true],
  ["UNRESOLVED_PICTURE", false],
])("answers once; an element with the error %s may be ordered: %s", (error, proceeds) => {
  expect(check(error)).toEqual([[proceeds]]);
});
