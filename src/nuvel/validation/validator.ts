import { type ListenerList, listOf } from "../core/listener-list";
import { NuvelObject } from "../core/object";
import { register } from "../core/registry";

export const ProblemType = { WARNING: "WARNING", ERROR: "ERROR" } as const;
export type ProblemType = (typeof ProblemType)[keyof typeof ProblemType];

/** What is wrong with a model object, in words for the user. */
export class Problem {
  static {
    register(this, "nuvel.validation.Problem");
  }

  constructor(
    private readonly message: string,
    private readonly type: ProblemType = ProblemType.WARNING,
  ) {}

  getMessage(): string {
    return this.message;
  }

  getType(): ProblemType {
    return this.type;
  }

  isError(): boolean {
    return this.getType() === ProblemType.ERROR;
  }
}

/** A model object that can check itself: it adds and removes its problems. */
export interface Validatable {
  validate(validator: Validator): void;
}

/**
 * The problems of one model object, at most one under a key. Validators form the tree of their
 * owners; a change below is also a change above. The owner calls `validate` when it has changed.
 */
export class Validator extends NuvelObject {
  static {
    register(this, "nuvel.validation.Validator");
  }

  private readonly problems = new Map<string, Problem>();
  private readonly children: Validator[] = [];
  private parent: Validator | null = null;
  private blocked = false;
  private isValidating = false;
  /** What came in while blocked and is made up for at the end. */
  private waitingValidation: "none" | "own" | "deep" = "none";
  private hasWaitingChange = false;

  constructor(private readonly owner: Partial<Validatable> | null = null) {
    super();
  }

  /** Triggered with this validator when its problems or those of its children have changed. */
  override onChanged(): ListenerList<Validator> {
    return listOf(this, "onChanged");
  }

  getOwner(): Partial<Validatable> | null {
    return this.owner;
  }

  /** Null takes the validator out of its tree. */
  setParent(parent: Validator | null): this {
    if (parent === this.parent) {
      return this;
    }
    const previous = this.parent;
    previous?.children.splice(previous.children.indexOf(this), 1);
    this.parent = parent;
    parent?.children.push(this);
    if (this.hasProblems(true)) {
      previous?.notify();
      parent?.notify();
    }
    return this;
  }

  addProblem(key: string, problem: Problem): this {
    if (this.problems.get(key) !== problem) {
      this.problems.set(key, problem);
      this.notify();
    }
    return this;
  }

  getProblem(key: string): Problem | null {
    return this.problems.get(key) ?? null;
  }

  hasProblem(key: string): boolean {
    return this.problems.has(key);
  }

  removeProblem(key: string): this {
    if (this.problems.delete(key)) {
      this.notify();
    }
    return this;
  }

  hasProblems(deep = false): boolean {
    return (
      this.problems.size > 0 || (deep && this.children.some((child) => child.hasProblems(true)))
    );
  }

  getProblemsCount(deep = false): number {
    return this.getProblems(deep).length;
  }

  /** With `deep` the children's problems follow the own ones. */
  getProblems(deep = false): Problem[] {
    const below = deep ? this.children.flatMap((child) => child.getProblems(true)) : [];
    return [...this.problems.values(), ...below];
  }

  /** Has the owner check itself, with `deep` also the owners below. */
  validate(deep = false): this {
    if (this.isSuspended()) {
      this.waitingValidation = deep || this.waitingValidation === "deep" ? "deep" : "own";
      return this;
    }
    this.waitingValidation = "none";
    this.isValidating = true;
    try {
      this.owner?.validate?.(this);
      if (deep) {
        for (const child of [...this.children]) {
          child.validate(true);
        }
      }
    } finally {
      this.isValidating = false;
      this.notifyWaiting();
    }
    return this;
  }

  /** While blocked, this validator and those below neither validate nor tell; then they do so once. */
  setBlocked(blocked: boolean): this {
    if (blocked !== this.blocked) {
      this.blocked = blocked;
      if (!this.isSuspended()) {
        this.resume();
      }
    }
    return this;
  }

  override destroy(): void {
    this.setParent(null);
    super.destroy();
  }

  private isSuspended(): boolean {
    return this.blocked || (this.parent?.isSuspended() ?? false);
  }

  private resume(): void {
    const waiting = this.waitingValidation;
    this.waitingValidation = "none";
    this.isValidating = true;
    try {
      if (waiting !== "deep") {
        for (const child of this.children) {
          if (!child.blocked) {
            child.resume();
          }
        }
      }
    } finally {
      this.isValidating = false;
    }
    if (waiting === "none") {
      this.notifyWaiting();
    } else {
      this.validate(waiting === "deep");
    }
  }

  private notify(): void {
    if (this.isValidating || this.isSuspended()) {
      this.hasWaitingChange = true;
      return;
    }
    this.onChanged().trigger(this);
    this.parent?.notify();
  }

  private notifyWaiting(): void {
    if (this.hasWaitingChange) {
      this.hasWaitingChange = false;
      this.notify();
    }
  }
}
