/*
 * Keeps a row of container buttons in step with a print list. Changes of the list or of the
 * current container refresh the existing buttons, a new container schedules a rebuild of the row,
 * and a removed one loses just its button. Rebuilds wait for a microtask, and refreshes are
 * skipped until then because the buttons may not match the containers yet. Selecting goes straight
 * to the list, while removing is only announced to listeners.
 */
import type { PrintList } from "../list/print-list";
import type { PrintsContainer } from "../model/prints-container";
import { ContainerButton } from "./container-button";
import "./container-buttons.css";

/** A button for each container of the order. They switch between the containers. */
export class PrintsContainerButtonList extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.prints.PrintsContainerButtonList");
  }

  /** The screen's word for what is counted. */
  buttonCountTitle = "";
  private list: PrintList | null = null;
  /** By the id of the container, in the order's order. */
  private readonly buttons = new Map<string, ContainerButton>();
  private readonly addButton = this.getOrCreateChild("div", "add-prints-container-button");
  private isRebuildDue = false;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    // The arrow function looks up handleAddClick at each click, so a handler that the screen
    // assigns later is the one that runs.
    this.addButton.on("trigger", () => this.handleAddClick(), this);
    this.setPrintList(nuvel.ui.get<PrintList>(this.getData("printList")));
  }

  /** The user wants the current container removed. The screen asks first. */
  onRemoveDefaultContainer(): nuvel.ListenerList<PrintsContainer> {
    return nuvel.listOf(this, "onRemoveDefaultContainer");
  }

  /** For the screen to fill. */
  handleAddClick(): void {}

  getButtons(): ContainerButton[] {
    return [...this.buttons.values()];
  }

  getAddButton(): nuvel.ui.Component {
    return this.addButton;
  }

  setPrintList(list: PrintList | null): void {
    if (list === this.list) return;
    // Must come before the new list is stored, because follow works on whichever list the field
    // holds.
    this.follow("off");
    this.list = list;
    this.follow("on");
    this.scheduleRebuild();
  }

  private getLiveList(): PrintList | null {
    return this.list?.isDestroyed() ? null : this.list;
  }

  /**
   * Subscribes and unsubscribes with the same events, methods and context, so that "off" matches
   * what "on" registered. A destroyed list is passed over.
   */
  private follow(how: "on" | "off"): void {
    this.getLiveList()
      ?.[how]("listChanged", this.updateButtons, this)
      [how]("printsContainerChanged", this.updateButtons, this)
      [how]("printsContainerCreated", this.scheduleRebuild, this)
      [how]("printsContainerRemoved", this.removeButton, this);
  }

  private scheduleRebuild(): void {
    if (this.isRebuildDue) return;
    this.isRebuildDue = true;
    // Several containers created in one go share this one rebuild. The component may be destroyed
    // before the microtask runs, and then no buttons may be made.
    queueMicrotask(() => this.isDestroyed() || this.initButtons());
  }

  private getContainers(): PrintsContainer[] {
    return this.getLiveList()?.getPrints().getAllPrintsContainer() ?? [];
  }

  initButtons(): void {
    // Has to be reset first: updateButtons at the end returns early while a rebuild is due, which
    // would leave the new buttons without counts and prices.
    this.isRebuildDue = false;
    for (const id of [...this.buttons.keys()]) this.dropButton(id);
    for (const container of this.getContainers()) {
      const button = new ContainerButton(container, this.getData("showProblemsCount") === "true");
      button.selectButton.onTrigger().add(() => {
        this.getLiveList()?.changePrintsContainer(container.getId());
      });
      button.removeButton.onTrigger().add(() => this.onRemoveDefaultContainer().trigger(container));
      this.buttons.set(container.getId(), button);
      this.addButton.element.before(button.element);
    }
    this.updateButtons();
  }

  updateButtons(): void {
    // A container that was just created has no button before the rebuild, and the lookup below
    // would throw for it.
    if (this.isRebuildDue || this.buttons.size === 0) return;
    for (const container of this.getContainers()) {
      const id = container.getId();
      const button = this.buttons.get(id);
      if (!button) throw new nuvel.IllegalStateError(`Can't find container button ${id}`);
      button.update();
    }
  }

  /**
   * The remaining buttons are refreshed as well, since another container may have become the
   * current one. An id without a button does no harm.
   */
  removeButton(_event: unknown, containerId: string): void {
    this.dropButton(containerId);
    this.updateButtons();
  }

  private dropButton(containerId: string): void {
    this.buttons.get(containerId)?.destroy();
    this.buttons.delete(containerId);
  }

  override destroy(): void {
    this.follow("off");
    for (const id of [...this.buttons.keys()]) this.dropButton(id);
    super.destroy();
  }
}
