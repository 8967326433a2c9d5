import { normalizeDegrees, round, toDegrees } from "@/zirca/math";
import { openLiveRegion, say } from "../../services/liveRegion";

/** What elements of both generations tell of themselves: the centre and the size in millimetres, the angle in radians. */
interface CanvasElement {
  getX(): number;
  getY(): number;
  getWidth(): number;
  getHeight(): number;
  getRotation(): number;
}

/** What a canvas shows, as far as somebody who doesn't see it has to know. */
export interface CanvasContent {
  /** The name of what is shown. Empty where there is nothing to turn to. */
  readonly page: string;
  /** The name of each photo of the design, as often as it is there. */
  readonly photos: readonly string[];
  readonly texts: number;
  readonly stickers: number;
  readonly selected: readonly CanvasElement[];
  /** Of the first selected element. */
  readonly selectedName: string;
  /** By which the first selected photo is turned inside its frame, in radians. */
  readonly photoRotation: number;
  /** What would be undone next. */
  readonly lastStep: object | null | undefined;
  readonly canRedo: boolean;
}

/** What a canvas showed, which its elements themselves no longer tell once they have moved. */
interface Sight extends CanvasContent {
  /** Of each selected element, its position first. */
  readonly places: readonly (readonly string[])[];
}

/** Milliseconds without a change, after which all that has changed is said at once. */
const QUIET = 300;

/**
 * Tells screen readers what changes on a canvas. It compares what is there with what was there, so it makes no
 * difference by which button, key or gesture something has come or gone.
 */
export class CanvasNews {
  private former: Sight | null = null;
  /** The steps in the order in which they were made. */
  private readonly steps = new WeakMap<object, number>();
  private stepCount = 0;
  private timer: number | undefined;
  private isKeyHeld = false;
  private readonly ending = new AbortController();

  /** `read` returns null until there is a design. */
  constructor(private readonly read: () => CanvasContent | null) {
    openLiveRegion();
    // A window that loses the focus isn't told of keys that are released.
    for (const type of ["keydown", "keyup", "blur"])
      window.addEventListener(type, this.followKey, { capture: true, signal: this.ending.signal });
  }

  /** For every change, however small. */
  readonly update = (): void => {
    this.former ??= this.look();
    clearTimeout(this.timer);
    if (!this.isKeyHeld) this.timer = window.setTimeout(() => this.tell(), QUIET);
  };

  end(): void {
    clearTimeout(this.timer);
    this.ending.abort();
  }

  /** An arrow key that is held moves an element on and on. */
  private readonly followKey = ({ type }: Event): void => {
    this.isKeyHeld = type === "keydown";
    this.update();
  };

  private look(): Sight | null {
    const content = this.read();
    if (!content) return null;
    const places = content.selected.map(describePlace);
    places[0]?.push(nuvel.message("app.canvas.photoAngle", toWholeDegrees(content.photoRotation)));
    return { ...content, places };
  }

  private tell(): void {
    const { former } = this;
    const content = this.look();
    this.former = content;
    if (!former || !content) return;
    const news = [...this.followHistory(former, content), ...compare(former, content)];
    if (news.length > 0) say(news.join(". "));
  }

  private followHistory(former: CanvasContent, { lastStep, canRedo }: CanvasContent): string[] {
    const isNew = lastStep && !this.steps.has(lastStep);
    if (isNew) this.steps.set(lastStep, ++this.stepCount);
    const placeOf = (step: CanvasContent["lastStep"]) => (step && this.steps.get(step)) || 0;
    const way = placeOf(lastStep) - placeOf(former.lastStep);
    // A history that was cleared has nothing to redo either.
    if (way < 0 && canRedo) return [nuvel.message("app.canvas.undone")];
    return way > 0 && !isNew ? [nuvel.message("app.canvas.redone")] : [];
  }
}

const toWholeDegrees = (radians: number) => Math.round(normalizeDegrees(toDegrees(radians))) % 360;

function describePlace(element: CanvasElement): string[] {
  const format = (value: number) =>
    nuvel.formatter.formatNumber(value, Number.isInteger(round(value, 1)) ? 0 : 1);
  return [
    nuvel.message("app.canvas.position", format(element.getX()), format(element.getY())),
    nuvel.message("app.canvas.size", format(element.getWidth()), format(element.getHeight())),
    nuvel.message("app.canvas.angle", toWholeDegrees(element.getRotation())),
  ];
}

function compare(former: Sight, content: Sight): string[] {
  const count = (kind: string, added: number, removed: number) => [
    ...(added > 0 ? [nuvel.message(`app.canvas.${kind}.added`, added)] : []),
    ...(removed > 0 ? [nuvel.message(`app.canvas.${kind}.removed`, removed)] : []),
  ];
  const balance = (kind: "texts" | "stickers") =>
    count(kind, content[kind] - former[kind], former[kind] - content[kind]);
  const news = [
    ...count(
      "photos",
      countMissing(content.photos, former.photos),
      countMissing(former.photos, content.photos),
    ),
    ...balance("texts"),
    ...balance("stickers"),
  ];
  if (content.page && content.page !== former.page) news.push(content.page);

  const { selected } = content;
  const isSame =
    selected.length === former.selected.length &&
    selected.every((element) => former.selected.includes(element));
  if (isSame) return [...news, ...comparePlaces(former.places, content.places)];
  if (selected.length === 1) news.push(nuvel.message("app.canvas.selected", content.selectedName));
  else if (selected.length > 1)
    news.push(nuvel.message("app.canvas.selected.count", selected.length));
  // Whatever is removed, and every page that is turned, takes the selection along.
  else if (news.length === 0) news.push(nuvel.message("app.canvas.selected.none"));
  return news;
}

function comparePlaces(former: Sight["places"], places: Sight["places"]): string[] {
  if (places.length === 1) return places[0]!.filter((words) => !former[0]!.includes(words));
  const moved = places.filter(([position], index) => position !== former[index]![0]);
  return moved.length > 0 ? [nuvel.message("app.canvas.moved", moved.length)] : [];
}

/** How many of the names the others lack. */
function countMissing(names: readonly string[], others: readonly string[]): number {
  const left = new Map<string, number>();
  for (const name of others) left.set(name, (left.get(name) ?? 0) + 1);
  return names.filter((name) => {
    const count = left.get(name) ?? 0;
    left.set(name, count - 1);
    return count <= 0;
  }).length;
}
