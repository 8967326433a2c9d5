import { Injectable } from "@angular/core";
import type { ActivatedRouteSnapshot } from "@angular/router";
import { readEntry } from "../services/routing/entry";
import { unsavedWork } from "../services/unsavedWork";
import { keepInTab, readFromTab } from "../utils/tabStorage";

type CartItem = qem.cart.CartItem;

export interface StoredProject {
  readonly id: string;
  readonly type: keyof typeof qem.project.ProjectService.Type;
}

/** The screen on which a design has begun that the older editor goes on with. */
export type DesignOrigin = "photobookWizard" | "themeWizard" | "gridPageLayoutEditor";

type Route = Pick<ActivatedRouteSnapshot, "paramMap">;

interface ProjectReader {
  reopenProject(stored: StoredProject, cartItemId: number): Promise<CartItem | null>;
}

/** In the tab, where it outlives a reload. */
const KEY = "vrx.editedProjects";
const readProjects = () => readFromTab<Record<string, StoredProject>>(KEY) ?? {};

/**
 * Which design each editor's entry of the browser's history shows, where its URL names neither an item of the cart nor a
 * product: a new design, which lives as long as the page, or a saved project.
 */
@Injectable({ providedIn: "root" })
export class OpenDesigns {
  /** By the entry's number. */
  private readonly newDesigns = new Map<number, CartItem>();
  /** A save may end when the browser is at another entry already. */
  private readonly entries = new WeakMap<CartItem, number>();
  /** What the screen shows, and hands over to the editor that opens next. */
  current?: CartItem;
  /** The customer has come back to the editor's entry. */
  isReturn = false;

  constructor() {
    unsavedWork.keep({
      place: "application",
      isUnsaved: () => false,
      forget: (reason) => {
        if (reason === "loggedOut") this.clear();
      },
    });
  }

  private clear(): void {
    this.newDesigns.clear();
    this.current = undefined;
  }

  /** For each editor that opens. Returns the design of the saved project that its entry has shown, if any. */
  async openAgain(route: Route, projects: ProjectReader): Promise<CartItem | null> {
    const { editor } = readEntry(history);
    this.isReturn = editor !== undefined;
    if (editor !== undefined) this.current = this.newDesigns.get(editor);
    else if (this.current?.getId() === 0) this.newDesigns.set(this.number(), this.current);
    const stored = this.findProject();
    return stored ? projects.reopenProject(stored, Number(route.paramMap.get("cartItemId"))) : null;
  }

  /** The number of the shown entry, which it gets with its first design. */
  private number(): number {
    const { editor = Math.random() } = readEntry(history);
    history.replaceState({ ...history.state, editor }, "");
    return editor;
  }

  /** The project that the entry has shown or saved last. */
  findProject(): StoredProject | undefined {
    const { editor } = readEntry(history);
    return editor === undefined ? undefined : readProjects()[editor];
  }

  /** The editor shows the design. */
  show(design: CartItem): void {
    this.entries.set(design, this.number());
    this.noteProject(design);
  }

  /** The design has been read from a project, or saved as one. */
  noteProject(design: CartItem): void {
    const stored = qem.cart.isStorageProjectCartItem(design) ? design.getStorageProject() : null;
    const entry = this.entries.get(design);
    if (!stored || entry === undefined) return;
    const id = stored.getDescriptor().getId();
    const project: StoredProject = { id, type: stored.getProjectService().getType() };
    keepInTab(KEY, { ...readProjects(), [entry]: project });
  }

  /** The customer has left the design without saving it. */
  discard(design: CartItem): void {
    const entry = this.entries.get(design);
    if (entry !== undefined) this.newDesigns.delete(entry);
  }
}
