/** The entries a to f of the canvas standard. */
export type CanvasEntries = readonly [
  a: number,
  b: number,
  c: number,
  d: number,
  e: number,
  f: number,
];

declare global {
  interface CanvasRenderingContext2D {
    /** A list of its own for each state, so that a reader may keep it. */
    readonly currentTransform: CanvasEntries;
  }
}

const IDENTITY: CanvasEntries = [1, 0, 0, 1, 0, 0];

type Context = Pick<
  CanvasRenderingContext2D,
  | "save"
  | "restore"
  | "translate"
  | "scale"
  | "rotate"
  | "transform"
  | "setTransform"
  | "resetTransform"
  | "getTransform"
>;

/** Drawing contexts as old web views have them. */
type AnyContext = Partial<Context> & { readonly mozCurrentTransform?: CanvasEntries };

/**
 * Lets every 2D context of a page report its transform as `currentTransform`, and reset it. What
 * the platform offers already stays as it is, so a second call changes nothing.
 */
export function installCanvasTransform(
  prototype: AnyContext | undefined = globalThis.CanvasRenderingContext2D?.prototype,
): void {
  if (!prototype) return;
  if (!("currentTransform" in prototype)) {
    Object.defineProperty(prototype, "currentTransform", {
      configurable: true,
      get: chooseReader(prototype),
    });
  }
  prototype.resetTransform ??= function (this: Context) {
    this.setTransform(...IDENTITY);
  };
}

function chooseReader(prototype: AnyContext): (this: Context & AnyContext) => CanvasEntries {
  if ("mozCurrentTransform" in prototype) {
    return function () {
      return this.mozCurrentTransform!;
    };
  }
  if (prototype.getTransform) {
    return function () {
      const { a, b, c, d, e, f } = this.getTransform();
      return [a, b, c, d, e, f];
    };
  }
  return track(prototype as Context);
}

interface State {
  current: CanvasEntries;
  readonly saved: CanvasEntries[];
}

/** Follows the calls that change the transform, for web views that can't be asked for it. */
function track(prototype: Context): (this: object) => CanvasEntries {
  const states = new WeakMap<object, State>();
  const getState = (context: object): State => {
    const state = states.get(context) ?? { current: IDENTITY, saved: [] };
    states.set(context, state);
    return state;
  };

  const follow = <Name extends keyof Context>(
    name: Name,
    update: (state: State, ...args: number[]) => CanvasEntries,
  ) => {
    const original = prototype[name] as (...args: number[]) => unknown;
    const followed = function (this: object, ...args: number[]) {
      const state = getState(this);
      state.current = update(state, ...args);
      return original.apply(this, args);
    };
    prototype[name] = followed as Context[Name];
  };

  follow("save", ({ saved, current }) => {
    saved.push(current);
    return current;
  });
  follow("restore", ({ saved, current }) => saved.pop() ?? current);
  follow("translate", ({ current }, x, y) => multiply(current, 1, 0, 0, 1, x, y));
  follow("scale", ({ current }, x, y) => multiply(current, x, 0, 0, y, 0, 0));
  follow("rotate", ({ current }, angle) => {
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    return multiply(current, cos, sin, -sin, cos, 0, 0);
  });
  follow("transform", ({ current }, a, b, c, d, e, f) => multiply(current, a, b, c, d, e, f));
  follow("setTransform", (_, a, b, c, d, e, f) => [a, b, c, d, e, f]);

  return function () {
    return getState(this).current;
  };
}

function multiply(
  [a, b, c, d, e, f]: CanvasEntries,
  a2: number,
  b2: number,
  c2: number,
  d2: number,
  e2: number,
  f2: number,
): CanvasEntries {
  return [
    a * a2 + c * b2,
    b * a2 + d * b2,
    a * c2 + c * d2,
    b * c2 + d * d2,
    a * e2 + c * f2 + e,
    b * e2 + d * f2 + f,
  ];
}
