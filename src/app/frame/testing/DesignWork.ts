import { ConfirmQuitDecision } from "../../composer/confirm/ConfirmQuitDecision";
import { UserService } from "../../user/UserService";
import { markOf, PlayedDesigner } from "./PlayedDesigner";
import type { PlayedProject } from "./PlayedProjects";
import type { PlayedEditor } from "./screens";

/** A version of a design, by the number that its last change has given it. */
interface Version {
  /** The one that was changed. */
  readonly parent: number;
  readonly owner: string;
  /** In another window, or on another device. */
  readonly isMadeElsewhere: boolean;
}

/** What a customer knows of the design that an entry of the browser shows. */
interface Sight {
  /** As it was seen last. */
  mark: number;
  /** The row of the cart, by its id there. */
  row?: number;
  project?: string;
  /** The entry leads to the project, and not to the row: it was opened from there, or saved last. */
  isSaved?: boolean;
  /** The rows in whose place this booklet comes, until it is left. */
  prints?: readonly number[];
}

const [MUG, COLLAGE, PLACEMAT] = [1005, 1006, 1012];
const products = [MUG, COLLAGE, PLACEMAT];
const { DiscardChanges, SaveAndQuit, DontQuit } = ConfirmQuitDecision;
const decisions = [DiscardChanges, SaveAndQuit, DontQuit];

const projectOf = (item: qem.cart.CartItem) =>
  qem.cart.isStorageProjectCartItem(item) ? item.getStorageProject()?.getId() : undefined;

/** Numbers from 0 to 99 that choose among what there is. */
export type Dice = readonly [step: number, thing: number, answer: number];

/** Works with designs by dice, and knows what must hold meanwhile. */
export class DesignWork {
  readonly faults: string[] = [];
  readonly log: string[] = [];
  readonly designer = new PlayedDesigner(() => this.person);
  private person = "marie";
  /** Those that the customer has agreed to use. */
  private readonly accounts = new Set(["marie"]);
  private lastMark = 0;
  private readonly versions = new Map<number, Version>();
  private readonly sights = new Map<number, Sight>();
  /** The cart's rows by their ids, as they must be. */
  private rows = new Map<number, number>();
  /** All that was ever in the cart or saved: what is deleted or ordered since, nobody misses. */
  private readonly kept = new Set<number>();
  /** Whoever has saved a design knows it, also once its project is deleted. */
  private readonly saves: PlayedProject[] = [];
  /** In this step. */
  private stored?: PlayedProject;
  private before?: PlayedEditor;

  constructor() {
    this.designer.projects.onStore = (project, former) => {
      const { userId, cartItem } = project;
      const mark = markOf(cartItem);
      const { questions } = this.designer;
      const isAsked = questions.some((question) => question !== "leave" && question !== "name");
      const owner = this.versions.get(mark)?.owner ?? userId;
      // The cart outlasts a logout: whoever finds a new design there may save it, under a name of their own. Once it is in
      // an account, it stays there.
      if (owner !== userId && !former && questions.length === 0) {
        this.report(`${userId} gets a design of ${owner}`);
      }
      if (former && !isAsked && !this.descends(mark, markOf(former.cartItem))) {
        this.report(`${mark} is saved over ${markOf(former.cartItem)}`);
      }
      this.stored = project;
      this.saves.push(project);
      this.kept.add(mark);
    };
    this.designer.projects.onRename = ({ name }, next) => {
      const isMeant = this.designer.questions.length > 0 || this.log.at(-1)?.startsWith("rename");
      if (name !== next && !isMeant) this.report(`${name} is called ${next}`);
    };
  }

  private report(fault: string): void {
    this.faults.push(`${fault} (after ${this.log.at(-1)})`);
  }

  private descends(mark: number, from: number): boolean {
    for (let each: number | undefined = mark; each; each = this.versions.get(each)?.parent) {
      if (each === from) return true;
    }
    return from === 0;
  }

  private createMark(parent: number, owner = this.person, isMadeElsewhere = false): number {
    this.versions.set(++this.lastMark, { parent, owner, isMadeElsewhere });
    return this.lastMark;
  }

  get shop() {
    return this.designer.shop;
  }

  private get projects() {
    return this.designer.projects.listOf(this.shop.session.userId ?? "");
  }

  private get prints(): readonly number[] {
    const items = this.designer.cart.getItems();
    return items
      .filter((item) => item instanceof qem.cart.PhotoCartItem)
      .map((item) => item.getId());
  }

  private pick<T>(list: readonly T[], die: number): T | undefined {
    return list[Math.floor((die * list.length) / 100)];
  }

  /** What the customer can do now. What leads far stands several times. */
  private get choices(): readonly string[] {
    const { editor, cart } = this.designer;
    return [
      ...[
        "design",
        "design",
        "begin",
        "wizard",
        "visit",
        "back",
        "back",
        "back",
        "forward",
        "jump",
        "reload",
      ],
      ...["prints", "booklet"],
      ...["changePerson", "loginElsewhere", "loseAnswer"],
      ...(editor
        ? [
            "change",
            "change",
            "change",
            "changeAndLeave",
            "addToCart",
            "addToCart",
            "save",
            "save",
            "saveAs",
          ]
        : []),
      ...(cart.getItems().length === this.prints.length
        ? []
        : ["editFromCart", "editFromCart", "editFromCart", "order"]),
      ...(this.projects.length > 0 ? ["openProject", "openAgain", "delete", "rename"] : []),
      ...(this.projects.length > 0 ? ["changeElsewhere", "renameElsewhere"] : []),
    ];
  }

  get sight(): Sight | undefined {
    return this.sights.get(this.designer.history.id);
  }

  /** What the customer can do, by name. */
  readonly steps: Record<string, (which: number) => Promise<void>> = {
    design: async (which) => {
      await this.designer.design(this.pick(products, which)!);
      this.expectShown({ mark: 0 });
    },
    /** From a list whose products have no page of their own. */
    begin: async (which) => {
      await this.designer.open(`/editorSelector;productId=${this.pick(products, which)}`);
      this.expectShown({ mark: 0 });
    },
    change: async () => {
      const item = this.designer.editor?.design;
      if (!item) return;
      const mark = this.createMark(markOf(item));
      this.designer.change(mark);
      if (this.sight) this.sight.mark = mark;
    },
    changeAndLeave: async () => {
      const mark = this.createMark(this.shown);
      const { sight } = this;
      const { editor } = this.designer;
      const hasLeft = await this.designer.changeAndLeave(mark);
      // It may be there, but the customer was told otherwise, and is still in the editor.
      if (this.designer.editor === editor) this.stored = undefined;
      const project = this.findStored(mark);
      if (sight && project) Object.assign(sight, { project: project.id, isSaved: true });
      if (hasLeft && this.designer.editor !== editor) this.checkLoss(mark);
    },
    addToCart: async () => {
      const { editor, cart } = this.designer;
      if (!editor?.design) return;
      const { sight } = this;
      const mark = markOf(editor.design);
      const id = this.designer.history.id;
      await this.designer.addToCart();
      const isReplaced = sight?.row !== undefined && this.rows.has(sight.row);
      const known = isReplaced ? sight.row : undefined;
      for (const print of sight?.prints ?? []) {
        if (cart.hasCartItem(print)) this.report("the prints are in the cart beside their booklet");
        this.rows.delete(print);
      }
      const row = known ?? Math.max(0, ...cart.getItems().map((item) => item.getId()));
      if (sight && !isReplaced && this.rows.has(row)) this.report("nothing new is in the cart");
      this.rows.set(row, mark);
      if (sight) this.sights.set(id, { ...sight, mark, row, isSaved: false, prints: [] });
    },
    editFromCart: async (which) => {
      const { prints } = this;
      const ids = this.designer.cart.getItems().map((item) => item.getId());
      const row = this.pick(
        ids.filter((id) => !prints.includes(id)),
        which,
      );
      if (row === undefined) return;
      const items = this.designer.cart.getGroupedItems();
      await this.designer.editFromCart(
        items.findIndex((each) => each.getCartItem().getId() === row),
      );
      const item = this.designer.cart.getItem(row)!;
      this.expectShown({ mark: markOf(item), row, project: projectOf(item) });
    },
    save: async () => {
      await this.save();
    },
    saveAs: async () => {
      await this.save(`Projet ${this.lastMark}`);
    },
    openProject: async (which) => {
      await this.openProject(this.pick(this.projects, which));
    },
    openAgain: async (which) => {
      const shown = this.projects.find(({ id }) => id === this.sight?.project);
      await this.openProject(shown ?? this.pick(this.projects, which));
    },
    visit: async (which) => {
      await this.designer.open(this.pick(["/shop", "/help", "/checkout/cart"], which)!);
    },
    back: async () => {
      await this.go(-1);
    },
    forward: async () => {
      await this.go(1);
    },
    jump: async (far) => {
      await this.go(Math.floor(far / 12) - 4);
    },
    reload: async () => {
      this.rows.clear();
      for (const sight of this.sights.values()) sight.row = undefined;
      await this.designer.load();
      this.checkReturn();
    },
    order: async () => {
      await this.designer.order();
      if (this.designer.cart.isEmpty()) this.rows.clear();
    },
    delete: async (which) => {
      const project = this.pick(this.projects, which);
      if (project) this.designer.projects.projects.delete(project.id);
    },
    rename: async (which) => {
      const project = this.pick(this.projects, which);
      if (project) await this.designer.rename(project.id, `Projet ${++this.lastMark}`);
    },
    renameElsewhere: async (which) => {
      const project = this.pick(this.projects, which);
      if (project) project.name = `Projet ${++this.lastMark}`;
    },
    changeElsewhere: async (which) => {
      const project = this.pick(this.projects, which);
      if (!project) return;
      const { cartItem, id, name, userId } = project;
      const former = markOf(cartItem);
      const mark = this.createMark(former, userId, true);
      const text = JSON.stringify(cartItem);
      const changed = cartItem["project"]
        ? text.replace(/("elements":\[\{[^{}]*?"x":)[\d.]+/, `$1${10_000 + mark}`)
        : text.replace(/("rotation":)\d+/, `$1${mark}`);
      this.designer.projects.store(id, name, JSON.parse(changed), userId);
    },
    changePerson: async () => {
      await this.designer.open("/shop");
      if (this.designer.url !== "/shop" || !(await this.designer.logOut())) return;
      this.person = this.person === "marie" ? "paul" : "marie";
      this.accounts.clear();
      this.accounts.add(this.person);
    },
    loginElsewhere: async () => {
      // Without an account here, nobody notices that another has logged in.
      if (this.designer.get(UserService).user.id === "") return;
      this.shop.logOut();
      this.shop.logIn(this.person === "marie" ? "zoe" : "marie");
    },
    prints: async () => {
      const former = this.prints;
      await this.designer.orderPrints();
      // They come anew with each order, and a booklet doesn't stand for these.
      if (former.some((id) => this.prints.includes(id))) return;
      for (const id of former) this.rows.delete(id);
      for (const id of this.prints) this.rows.set(id, 0);
    },
    booklet: async () => {
      const mark = this.createMark(0);
      const former = this.prints;
      await this.designer.designBooklet(COLLAGE, mark);
      if (this.shown !== mark) return;
      // The prints wait in the cart. Leaving the booklet as it was offered loses nothing.
      for (const id of former) this.rows.delete(id);
      for (const id of this.prints) this.rows.set(id, 0);
      this.kept.add(mark);
      this.expectShown({ mark, prints: this.prints });
    },
    /** A wizard hands a design over that is in no URL. */
    wizard: async () => {
      await this.designer.finishWizard(COLLAGE);
      this.expectShown({ mark: 0 });
    },
    loseAnswer: async (before) => {
      // A lost save is sent once more.
      const how = before < 50 ? "lostBefore" : "lostAfter";
      this.shop.failures = [1, 2].map(() => ({ path: "qem/projects/", how }));
    },
  };

  /** The project that has got this version in this step. */
  private findStored(mark: number): PlayedProject | undefined {
    return this.stored && markOf(this.stored.cartItem) === mark ? this.stored : undefined;
  }

  private async openProject(project?: PlayedProject): Promise<void> {
    if (!project) return;
    await this.designer.openProject(project.id);
    // It may be the one that was saved on the way.
    const { cartItem, id, userId } = this.designer.projects.projects.get(project.id)!;
    this.expectShown({ mark: markOf(cartItem), project: id, isSaved: true });
    // Another window may have logged them in there, and delete it now.
    if (this.shown === markOf(cartItem)) this.accounts.add(userId);
  }

  private async save(title?: string): Promise<void> {
    const { design } = this.designer.editor!;
    const mark = markOf(design!);
    this.stored = undefined;
    const isSaved = await this.designer.save(title);
    if (isSaved && !this.findStored(mark)) this.report(`${mark} was called saved, and isn't there`);
    // It may be there, but the customer was told otherwise.
    if (!isSaved) this.stored = undefined;
    const { cart, notices } = this.designer;
    const isInCart = isSaved && cart.getItems().some((item) => projectOf(item) === this.stored?.id);
    if (isInCart && !notices.some((notice) => notice.includes("panier")))
      this.report(`${mark} is saved, and nobody says that the cart stays as it is`);
  }

  private async go(steps: number): Promise<void> {
    const { history, notices, url } = this.designer;
    const { sight } = this;
    const before = history.id;
    const aim = history.findId(steps);
    await this.designer.go(steps);
    // The list of projects stands there in place of what couldn't be read. Where that was shown already, it is passed by, and
    // the next design may be as unreadable.
    if (aim !== undefined && history.id !== aim && notices.length > 0) {
      const [first, last] = steps < 0 ? [history.id + 1, aim] : [aim, history.id - 1];
      for (let id = first; id <= last; id++) this.sights.delete(id);
      this.sights.delete(aim);
    }
    if (history.id === before) return;
    const next = this.sight;
    const isNew = sight && next && !(sight.project ?? sight.row ?? next.project ?? next.row);
    const isSameProject = sight?.isSaved && sight.project === next?.project;
    // Between two entries with one URL the editor stays open, also with what isn't saved yet.
    if ((isNew || isSameProject) && url === this.designer.url) {
      const { shown } = this;
      if (shown !== sight.mark) this.report(`the editor shows ${shown} in place of ${sight.mark}`);
      this.sights.set(history.id, { ...sight });
    } else {
      this.checkReturn();
    }
  }

  /** The editor must show what its URL names: the row of the cart, or the project as it was saved last. */
  private checkReturn(): void {
    const { sight } = this;
    const { editor, cart } = this.designer;
    if (!sight) return;
    const item = sight.row === undefined ? undefined : cart.getItem(sight.row);
    const stored = sight.project ? this.designer.projects.projects.get(sight.project) : undefined;
    const isOwn = stored?.userId === this.shop.session.userId;
    const kept = sight.isSaved ? (isOwn ? stored?.cartItem : undefined) : item;
    if (!editor?.design) {
      const hasFailed = this.designer.notices.length > 0;
      this.sights.delete(this.designer.history.id);
      if (kept && !hasFailed) this.report(`the design ${markOf(kept)} doesn't open again`);
      return;
    }
    const shown = markOf(editor.design);
    const expected = kept ? markOf(kept) : 0;
    if (shown !== expected) this.report(`the editor shows ${shown} in place of ${expected}`);
    if (!item) sight.row = undefined;
    sight.mark = shown;
  }

  private expectShown(sight: Sight): void {
    const { editor } = this.designer;
    // They may have stayed where they were.
    if (!editor?.design || editor === this.before) return;
    const shown = markOf(editor.design);
    if (shown !== sight.mark) this.report(`the editor shows ${shown}, asked for ${sight.mark}`);
    this.sights.set(this.designer.history.id, { ...sight, mark: shown });
  }

  play([step, thing, answer]: Dice): Promise<void> {
    return this.do(this.pick(this.choices, step)!, thing, answer);
  }

  /** By their names, such as "design 40, change". */
  async playSteps(steps: string): Promise<void> {
    for (const step of steps.split(", ")) {
      const [name, thing] = step.split(" ");
      await this.do(name!, Number(thing ?? 0));
    }
  }

  /** Unless told otherwise, the customer leaves without saving, and agrees to all else. */
  async do(name: string, thing = 0, answer = 0): Promise<void> {
    const { designer } = this;
    designer.questions.length = 0;
    designer.notices.length = 0;
    designer.leaving = this.pick(decisions, answer)!;
    designer.agrees = answer < 80;
    this.log.push(`${name} ${thing} ${answer}`);
    const { sight, shown } = this;
    this.stored = undefined;
    this.before = designer.editor;
    await this.steps[name]!(thing);
    const rows = designer.cart.getItems().map((item) => `${item.getId()}:${markOf(item)}`);
    this.log.push(`  → ${designer.url} ${this.shown} cart ${rows}`);
    // Also by the question whether to save on leaving. By then Back has left the entry, which keeps its URL.
    const isThere = !["back", "forward", "jump"].includes(name);
    const project = isThere ? this.findStored(shown) : undefined;
    // Under another name it is another design, which joins the first in the cart.
    const isCopy = name === "saveAs" && sight?.project && project && sight.project !== project.id;
    if (isCopy) sight.row = undefined;
    if (sight && project) Object.assign(sight, { project: project.id, isSaved: true });
    if (sight && this.before !== designer.editor) sight.prints = [];
    if (this.before && this.before !== designer.editor && name !== "reload") this.checkLoss(shown);
    this.checkCart();
    const mark = this.shown;
    if (designer.questions.length > 0) this.accounts.add(designer.get(UserService).user.id);
    const owner = this.versions.get(mark)?.owner ?? this.person;
    // A customer who has found a design in the cart may have saved it in their own account.
    const saved = this.saves.filter(({ userId }) => this.accounts.has(userId));
    const own = [...designer.cart.getItems(), ...saved.map(({ cartItem }) => cartItem)];
    const isOwn = own.some((item) => markOf(item) === mark);
    if (!isOwn && !this.accounts.has(owner))
      this.report(`${this.person} sees a design of ${owner}`);
  }

  /** The version that the editor shows; 0 also without one. */
  private get shown(): number {
    const design = this.designer.editor?.design;
    return design ? markOf(design) : 0;
  }

  /** Work that is kept nowhere goes only where the customer was asked. */
  private checkLoss(mark: number): void {
    const { designer } = this;
    if (mark === 0 || designer.questions.length > 0) return;
    const kept = [
      ...designer.cart.getItems(),
      ...[...designer.projects.projects.values()].map(({ cartItem }) => cartItem),
    ];
    const isKept = kept.some((each) => this.descends(markOf(each), mark));
    if (!isKept && !this.kept.has(mark)) this.report(`${mark} is lost without a question`);
  }

  private checkCart(): void {
    const { cart } = this.designer;
    const ids = cart.getItems().map((item) => item.getId());
    for (const id of ids) {
      if (!this.rows.has(id)) {
        this.report(`the cart has one more, ${markOf(cart.getItem(id)!)}`);
        this.rows.set(id, markOf(cart.getItem(id)!));
      }
    }
    for (const [id, mark] of this.rows) {
      const item = cart.getItem(id);
      if (!item) {
        this.report(`${mark} has left the cart`);
        this.rows.delete(id);
      } else {
        this.kept.add(markOf(item));
        if (markOf(item) !== mark) this.report(`the cart has ${markOf(item)} in place of ${mark}`);
        this.rows.set(id, markOf(item));
      }
    }
  }
}
