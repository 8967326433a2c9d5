import "../../testing/late";
import { describe, expect, it } from "vitest";
import { createPicture } from "../../testing/designs";
import { describeOrder, FormatId, GLOSSY, MATT, openList, useOrders } from "../testing/orders";

useOrders();

const { prints } = qem.prints;
const { Cropping } = qem.io;
const getKeys = (print: qem.prints.Print) =>
  ["quality", "cutting", "extending"].filter((key) => print.getValidator().hasProblem(key));

function loadSolvers(list: qem.prints.PrintList) {
  const troubleShooter = new qem.prints.troubleshooter.TroubleShooter();
  list.setTroubleShooter(troubleShooter);
  list.getAction("setupTroubleShooterAll")?.execute();
  const [quality, shape] = troubleShooter.getProblemSolverList();
  return { quality, shape };
}

describe("the problems of a print", () => {
  // 10 × 15 is 152 × 102 mm: a ratio of 1.4902, and 1795 × 1205 pixels.
  it.each([
    ["nearly the format's shape", FormatId.F10x15, 2998, 2000, []],
    ["a shape that differs by 0.01", FormatId.F10x15, 3001, 2000, ["cutting"]],
    ["an upright picture just large enough", FormatId.F10x15, 1205, 1795, []],
    ["one pixel too few", FormatId.F10x15, 1795, 1204, ["quality"]],
    ["a small square", FormatId.F10x15, 500, 500, ["quality", "cutting"]],
    ["any shape on a variable format", FormatId.PANORAMA, 9000, 1500, []],
  ])("with %s", async (_, format, width, height, keys) => {
    const list = await openList();
    list.createPrintsContainer(format, GLOSSY, [createPicture("p", width, height)]);
    expect(getKeys(list.getValues()[0])).toEqual(keys);
  });

  it("follow its cropping, its options and the user's decisions", async () => {
    const list = await openList();
    list.createPrintsContainer(FormatId.F10x15, GLOSSY, [createPicture("p", 4000, 3000)]);
    const [print] = list.getValues();
    const steps: [() => void, string[]][] = [
      [() => print.setOptions({ autoAdjustment: "extend" }), ["extending"]],
      [() => print.getEditablePicture().setCropping(new Cropping(0.5, 0.5, 0.503, 1)), []],
      [() => print.setOptions({ autoAdjustment: "crop" }), []],
      [() => print.setOptions({ autoAdjustment: "extend" }), ["extending"]],
      [() => print.setOptions({ autoAdjustment: "crop" }), []],
      [() => print.setOptions({ autoAdjustment: "extend" }), ["extending"]],
      [
        () => print.getEditablePicture().setCropping(new Cropping(0.5, 0.5, 0.2, 0.2)),
        ["quality", "extending"],
      ],
      [() => prints.ignoreAllProblems(), ["quality", "extending"]],
      [() => print.setModifiedByUser("ACCEPT_QUALITY_PROBLEM"), ["extending"]],
      [() => print.setModifiedByUser("ACCEPT_ASPECT_RATIO_PROBLEM"), []],
    ];
    for (const [step, keys] of steps) {
      step();
      expect(getKeys(print)).toEqual(keys);
    }
  });
});

describe("the quality solver", () => {
  async function openWithSmallPictures() {
    const list = await openList();
    const [a, b, c] = ["a", "b", "c"].map((name) => createPicture(name, 1900, 1330));
    list.createPrintsContainer(FormatId.F13x18, GLOSSY, [a, b, b]);
    list.createPrintsContainer(FormatId.F13x18, MATT, [a]);
    list.createPrintsContainer(FormatId.PANORAMA, MATT, [c, a]);
    const solvers = loadSolvers(list);
    return { list, ...solvers, problem: solvers.quality.getNextProblem()! };
  }

  it("offers the formats that are small enough, the closest shape first", async () => {
    const { problem } = await openWithSmallPictures();
    const offers = problem.getNewFormats();
    expect(
      offers.map((each) => [each.format.getProductId(), each.recommended, each.original]),
    ).toEqual([
      [FormatId.F9x13, true, false],
      [FormatId.F10x15, false, false],
      [FormatId.F13x18, false, true],
    ]);
  });

  it("moves the uncut prints of all containers once, on their paper, in one undo step", async () => {
    const { list, quality, shape, problem } = await openWithSmallPictures();
    list
      .getValues()[0]
      .getEditablePicture()
      .setCropping(new Cropping(0.5, 0.5, 0.9, 0.9));
    const before = describeOrder();
    expect(shape.getProblemsCount()).toBe(3);
    problem.setSolution("CHANGE_FORMAT", String(FormatId.F9x13));
    quality.solveProblem(problem, true);

    const after = ["1030/glossy a×1", "1030/glossy b×2", "1030/matt a×2", "1031/matt c×1"];
    expect(describeOrder()).toEqual(after);
    expect([
      quality.getSolvedProblemsCount(),
      quality.getProblemsCount(),
      shape.getProblemsCount(),
    ]).toEqual([4, 1, 0]);
    list.getAction("undo")?.execute();
    expect(describeOrder()).toEqual(before);
    expect(prints.getProblemsCountInfo().total).toBe(8);
    list.getAction("redo")?.execute();
    expect(describeOrder()).toEqual(after);
  });

  it("accepts the formats of all, and leaves their shapes to the other solver", async () => {
    const { quality, shape, problem } = await openWithSmallPictures();
    expect(() => quality.solveProblem(problem)).toThrow(
      "Invalid solution for quality problems: NONE",
    );
    expect(() => problem.setSolution("CHANGE_FORMAT", 1)).toThrow(
      "The given solutionData isn't valid",
    );
    problem.setSolution("CHANGE_FORMAT", problem.getCurrentFormat());
    quality.solveProblem(problem, true);
    expect(prints.getProblemsCountInfo()).toEqual({
      total: 3,
      printQualityProblems: 0,
      printAspectRatioProblems: 3,
    });
    expect(shape.getProblemsCount()).toBe(3);
  });
});

describe("the shape solver", () => {
  const [a, b, c] = ["a", "b", "c"].map((name) => createPicture(name, 4000, 3000));

  it("gives a hand-made cut to its own print alone, and the others keep theirs", async () => {
    const list = await openList();
    list.createPrintsContainer(FormatId.F10x15, GLOSSY, [a, b, c]);
    const items = list.getValues().map((print) => print.getPhotoCartItem());
    items[2].setCropping(new Cropping(0.6, 0.5, 0.8, 0.8));
    list.getValues()[2].setOptions({ autoAdjustment: "extend" });
    const { shape } = loadSolvers(list);
    const problem = shape.getNextProblem()!;
    const cut = new Cropping(0.3, 0.3, 0.6, 0.537);
    problem.setSolution("CROP");
    problem.getEditablePicture().setCropping(cut);
    problem.setSolution("CROP");
    expect(items[0].getCropping()).toBeNull();

    shape.solveProblem(problem, true);

    expect(items.slice(0, 2).map((item) => item.getCropping())).toEqual([cut, null]);
    expect(items[2].getOptions()["autoAdjustment"]).toBe("crop");
    expect(items[2].getCropping()?.x).toBeCloseTo(0.6);
    expect(items[2].getCropping()?.height).toBeCloseTo(0.716);
    expect(prints.getProblemsCountInfo().total).toBe(0);
  });

  it("asks once about two prints that a solution merges", async () => {
    const list = await openList();
    list.createPrintsContainer(FormatId.F10x15, GLOSSY, [a]);
    list.getValues()[0].setOptions({ autoAdjustment: "extend" });
    list.applyPictures([a]);
    const { shape } = loadSolvers(list);
    expect(shape.getNextProblem()?.getSolutions()).toEqual(["EXTEND", "CROP"]);
    shape.skipProblem(shape.getNextProblem()!);
    const problem = shape.getNextProblem()!;
    problem.setSolution("EXTEND");
    shape.solveProblem(problem);
    expect(describeOrder()).toEqual(["1013/glossy a×2"]);
    expect(prints.getProblemsCountInfo().total).toBe(0);
  });
});
