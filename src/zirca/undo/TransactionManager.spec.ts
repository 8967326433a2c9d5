import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { IllegalArgumentError, IllegalStateError } from "../errors";
import { isEqual } from "../protocols";
import { AbstractTransactionable } from "./AbstractTransactionable";
import { atomicOperation, ignoreGlue } from "./operation";
import { commit, TransactionManager } from "./TransactionManager";
import {
  recordAndCommitChangeGluePropertyAction,
  recordAppendAction,
  recordChangeIndexedPropertyAction,
  recordChangePropertyAction,
  recordInsertAction,
  recordRemoveAction,
} from "./undoActions";

class Colour {
  constructor(readonly hue: number) {}

  equals(other: unknown): boolean {
    return isEqual(this, other, (colour) => colour.hue === this.hue);
  }
}

/** A page with one member for each kind of change. */
class Page extends AbstractTransactionable {
  private width = 1;
  private colour = new Colour(0);
  private zoom = 1;
  private scroll = 0;
  private readonly data = new Map<string, number | null>();
  readonly items: string[] = [];

  setWidth(width: number): void {
    if (width === this.width) return;
    const old = this.width;
    this.width = width;
    recordChangePropertyAction(this, this.setWidth, old, width);
  }

  setColour(colour: Colour): void {
    const old = this.colour;
    this.colour = colour;
    recordChangePropertyAction(this, this.setColour, old, colour);
  }

  setZoom(zoom: number): void {
    if (zoom === this.zoom) return;
    const old = this.zoom;
    this.zoom = zoom;
    recordAndCommitChangeGluePropertyAction(this, this.setZoom, old, zoom);
  }

  setScroll(scroll: number): void {
    if (scroll === this.scroll) return;
    const old = this.scroll;
    this.scroll = scroll;
    recordAndCommitChangeGluePropertyAction(this, this.setScroll, old, scroll);
  }

  setData(key: string, value: number | null): void {
    const old = this.data.get(key) ?? null;
    if (value === old) return;
    this.data.set(key, value);
    recordChangeIndexedPropertyAction(this, this.setData, key, old, value);
  }

  append(item: string): void {
    this.items.push(item);
    recordAppendAction(this, this.append, this.remove, item);
  }

  insert(item: string, index: number): void {
    this.items.splice(index, 0, item);
    recordInsertAction(this, this.insert, this.remove, item, index);
  }

  remove(item: string): void {
    const index = this.items.indexOf(item);
    this.items.splice(index, 1);
    recordRemoveAction(this, this.remove, this.insert, this.append, item, index);
  }

  /** What the customer designs; the view (zoom and scroll) left out. */
  design(): string {
    const data = [...this.data].filter(([, value]) => value !== null).sort();
    return `${this.width} ${this.colour.hue} ${data} ${this.items}`;
  }

  view(): string {
    return `${this.zoom} ${this.scroll}`;
  }
}

let manager: TransactionManager;
let page: Page;
let changes: number;

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  manager = new TransactionManager();
  page = new Page(manager);
  changes = 0;
  manager.onChange.connect(() => {
    changes++;
  });
});

afterEach(() => {
  vi.useRealTimers();
});

/** Makes each change a step of its own. */
function step(...operations: (() => void)[]): void {
  for (const operation of operations) {
    operation();
    commit(page);
    vi.advanceTimersByTime(1000);
  }
}

function countSteps(): number {
  let steps = 0;
  while (manager.canUndo()) {
    manager.undo();
    steps++;
  }
  return steps;
}

describe("one step", () => {
  it.each<[string, number, number]>([
    ["for matching changes in quick succession", 999, 1],
    ["each for changes a second apart", 1000, 2],
  ])("%s", (_, pause, steps) => {
    page.setWidth(2);
    manager.commit();
    vi.advanceTimersByTime(pause);
    page.setWidth(3);
    manager.commit();
    expect(countSteps()).toBe(steps);
    expect(page.design()).toBe("1 0  ");
  });

  it("each for changes of different properties and keys", () => {
    page.setWidth(2);
    manager.commit();
    page.setData("a", 1);
    manager.commit();
    page.setData("b", 1);
    manager.commit();
    expect(countSteps()).toBe(3);
  });

  it("disappears when its changes cancel out", () => {
    page.setWidth(2);
    page.setColour(new Colour(1));
    manager.commit();
    page.setColour(new Colour(0));
    page.setWidth(1);
    manager.commit();
    expect([manager.canUndo(), changes]).toEqual([false, 2]);

    page.setData("a", 1);
    page.setData("a", null);
    manager.commit();
    expect([manager.isCommitted(), changes]).toEqual([true, 2]);
  });

  it("undoes a merged change at the place of its later part", () => {
    let seen = "";
    page.setWidth(2);
    manager.recordAction({
      undo: () => {
        seen = page.design();
      },
      redo: () => {},
    });
    page.setWidth(3);
    manager.commit();
    manager.undo();
    expect(seen).toBe("1 0  ");
  });
});

describe("changes of the view", () => {
  it("are no step of their own at the start, and one step later on", () => {
    page.setZoom(2);
    expect([manager.canUndo(), changes]).toEqual([false, 1]);

    step(() => page.setWidth(2));
    page.setZoom(3);
    vi.advanceTimersByTime(5000);
    page.setScroll(10);
    page.setZoom(4);
    manager.undo();
    expect([page.view(), page.design()]).toEqual(["2 0", "2 0  "]);
    expect(countSteps()).toBe(1);
  });

  it("close the open step, unless they are ignored", () => {
    page.setWidth(2);
    ignoreGlue(page, () => page.setZoom(2));
    expect(manager.isCommitted()).toBe(false);
    page.setZoom(3);
    expect(manager.isCommitted()).toBe(true);
    manager.undo();
    expect([page.view(), page.design()]).toEqual(["2 0", "1 0  "]);
    expect(() =>
      ignoreGlue(page, () => {
        throw new Error("no");
      }),
    ).toThrow("no");
    expect(manager.isIgnoreGlue()).toBe(false);
  });
});

describe("a rollback", () => {
  it("without marker undoes what is not committed", () => {
    step(() => page.setWidth(2));
    page.setWidth(3);
    page.append("a");
    manager.rollback();
    expect([page.design(), manager.canUndo()]).toEqual(["2 0  ", true]);
  });

  it("to a marker reaches into committed steps and ends what could be redone", () => {
    page.append("before");
    const marker = manager.mark();
    expect(manager.mark()).toBe(marker);
    step(
      () => page.setWidth(2),
      () => page.setZoom(2),
      () => page.setWidth(3),
      () => page.setZoom(3),
      () => page.append("undone"),
    );
    manager.undo();
    manager.rollback(marker);

    expect([page.design(), page.view()]).toEqual(["1 0  before", "1 0"]);
    expect(manager.isCommitted()).toBe(false);
    manager.commit();
    expect([manager.canRedo(), countSteps(), page.design()]).toEqual([false, 1, "1 0  "]);
    expect(() => manager.rollback(marker)).toThrow(
      new IllegalArgumentError("Rollback marker not found"),
    );
  });

  it("keeps later changes apart from the step before", () => {
    page.setWidth(2);
    manager.commit();
    manager.rollback(manager.mark());
    page.setWidth(3);
    manager.commit();
    expect(countSteps()).toBe(2);
  });
});

describe("an atomic operation", () => {
  const failure = new Error("no room");
  const fail = () => {
    throw failure;
  };

  it("that fails leaves everything as it was", () => {
    page.setWidth(2);
    const run = () =>
      atomicOperation(page, () => {
        page.append("outer");
        expect(() =>
          atomicOperation(page, () => {
            page.append("inner");
            fail();
          }),
        ).toThrow(failure);
        expect(page.items).toEqual(["outer"]);
        fail();
      });
    expect(run).toThrow(failure);
    expect([page.design(), changes]).toEqual(["2 0  ", 0]);
  });

  it("that commits and then fails is undone as well", () => {
    step(() => page.setWidth(2));
    const run = () =>
      atomicOperation(page, () => {
        page.setWidth(3);
        page.setZoom(2);
        page.setWidth(4);
        fail();
      });
    expect(run).toThrow(failure);
    expect([page.design(), page.view(), countSteps()]).toEqual(["2 0  ", "1 0", 1]);
  });

  it("returns its result and stays open for merging", () => {
    page.setWidth(2);
    manager.commit();
    expect(atomicOperation(page, () => page.setWidth(3) ?? "done")).toBe("done");
    manager.commit();
    expect(countSteps()).toBe(1);
  });
});

it("skips steps that hold only a marker", () => {
  step(
    () => page.setWidth(2),
    () => manager.mark(),
  );
  manager.undo();
  expect([page.design(), manager.canUndo(), manager.canRedo()]).toEqual(["1 0  ", false, true]);
});

it("keeps the steps next to the present when its size is limited", () => {
  step(...[2, 3, 4, 5].map((width) => () => page.setWidth(width)));
  manager.undo();
  manager.setMaxSize(2);
  expect(countSteps()).toBe(2);
  expect(page.design()).toBe("2 0  ");
  manager.redo();
  manager.redo();
  expect([page.design(), manager.canRedo()]).toEqual(["4 0  ", false]);
});

it("refuses what would corrupt the history, and works again after a failed undo", () => {
  page.setWidth(2);
  expect(() => manager.undo()).toThrow(
    new IllegalStateError("Current transaction is not committed"),
  );
  expect(() => page.setTransactionManager(new TransactionManager())).toThrow(
    new IllegalStateError("Element already has a transaction manager"),
  );
  manager.recordAction({
    undo: () => manager.reset(),
    redo: () => {},
  });
  manager.commit();
  expect(() => manager.undo()).toThrow(
    "Can't reset transaction manager while processing undo/redo operation",
  );
  page.setWidth(5);
  expect(manager.isCommitted()).toBe(false);
  page.setTransactionManager(null);
  page.setWidth(6);
  manager.rollback();
  expect(page.design()).toBe("2 0  ");
});

/** Repeatable random numbers from 0 to below `limit` (a linear congruential generator). */
function randomNumbers(seed: number): (limit: number) => number {
  let state = seed;
  return (limit) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
}

it.each(Array.from({ length: 40 }, (_, seed) => seed))(
  "random changes end in the state in which they began (%i)",
  (seed) => {
    const random = randomNumbers(seed);
    const state = () => `${page.design()} ${page.view()}`;
    const change = () => {
      const item = `item${random(1000)}`;
      const operations = [
        () => page.setWidth(random(4)),
        () => page.setColour(new Colour(random(3))),
        () => page.setData("ab".charAt(random(2)), random(3)),
        () => page.setZoom(1 + random(3)),
        () => page.setScroll(random(3)),
        () => page.append(item),
        () => page.insert(item, random(page.items.length + 1)),
        () => page.items.length > 0 && page.remove(page.items[random(page.items.length)]),
        () => manager.commit(),
        () => vi.advanceTimersByTime(random(1500)),
      ];
      operations[random(operations.length)]();
    };
    const run = (count: number) => {
      for (let i = 0; i < count; i++) change();
    };

    run(20);
    const marked = state();
    const marker = manager.mark();
    run(60);
    manager.commit();
    const end = state();
    const depth = random(10);
    let undone = 0;
    while (undone < depth && manager.canUndo()) {
      manager.undo();
      undone++;
    }
    while (manager.canRedo()) manager.redo();
    expect(state()).toBe(end);

    manager.rollback(marker);
    expect(state()).toBe(marked);
    manager.commit();
    countSteps();
    expect(page.design()).toBe("1 0  ");
  },
);

it("keeps the changes of one property on two objects apart", () => {
  const other = new Page();
  other.setTransactionManager(manager);
  page.setWidth(2);
  other.setWidth(3);
  manager.commit();
  manager.undo();
  expect([page.design(), other.design()]).toEqual(["1 0  ", "1 0  "]);
});

it("takes open changes along on the way back to a committed marker", () => {
  const marker = manager.mark();
  page.setWidth(2);
  manager.commit();
  page.append("a");
  manager.rollback(marker);
  expect(page.design()).toBe("1 0  ");
});
