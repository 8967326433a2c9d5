import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { Button } from "@/nuvel/ui/form/button";
import { Dialog } from "@/nuvel/ui/popup/dialog";
import { type Client, clientProblems } from "./client";

const getKind = (client: Client) => (client.isComfort() ? "comfort" : "standard");

/**
 * Lets the user choose a client. The markup is the operator's: it shows by the dialog's classes what is being
 * checked, what can run and why something can't, and has buttons with known ids.
 */
export class CheckDialog {
  private readonly dialog: Dialog;

  constructor(
    markup: string,
    private readonly clients: readonly Client[],
  ) {
    const element = document.createElement("div");
    element.innerHTML = markup;
    this.dialog = new Dialog(element).setModal(true);
    for (const client of clients) {
      this.dialog.addClass(`${client.getType()}-enabled ${getKind(client)}-enabled`);
      this.findButton(client.getType())
        ?.onTrigger()
        .add(() => this.choose(client));
    }
    this.findButton("cancel")
      ?.onTrigger()
      .add(() => this.onCancel().trigger(null));
    this.findButton("retry")
      ?.onTrigger()
      .add(() => this.onRetry().trigger(null));
    for (const kind of ["standard", "comfort"]) {
      const isOfKind = (client: Client) => getKind(client) === kind && client.isAvailable();
      this.findButton(kind)
        ?.disable()
        .onTrigger()
        .add(() => this.choose(clients.find(isOfKind)));
    }
  }

  onCancel(): ListenerList<null> {
    return listOf(this, "onCancel");
  }

  onRetry(): ListenerList<null> {
    return listOf(this, "onRetry");
  }

  onChoose(): ListenerList<Client> {
    return listOf(this, "onChoose");
  }

  private choose(client?: Client): void {
    if (client) this.onChoose().trigger(client);
  }

  private findButton(name: string): Button | null {
    const id = `qem-clientcheck-${name.toLowerCase()}-button`;
    const element = this.dialog.getElement().querySelector(`#${id}`);
    return element && Button.fromElement(element, Button);
  }

  open(): void {
    this.dialog.open();
  }

  destroy(): void {
    this.dialog.destroy();
  }

  showStart(): void {
    this.dialog.removeClass("checked standard-available comfort-available");
    for (const client of this.clients) {
      const name = client.getType();
      this.dialog.removeClass(`${name}-available ${name}-checked`);
      this.findButton(name)?.disable();
    }
  }

  showResult(client: Client, available: boolean): void {
    const [name, kind] = [client.getType(), getKind(client)];
    this.dialog.addClass(`${name}-checked`);
    if (!available) return;
    this.dialog.addClass(`${kind}-available ${name}-available`);
    this.findButton(kind)?.enable();
    this.findButton(name)?.enable();
  }

  showEnd(): void {
    this.dialog.removeClass(`${clientProblems.join(" ")} comfort-needed`).addClass("checked");
    for (const kind of ["standard", "comfort"]) {
      const clients = this.clients.filter((client) => getKind(client) === kind);
      const isAvailable = clients.some((client) => client.isAvailable());
      const problem = clients.find((client) => client.getProblem())?.getProblem();
      if (!isAvailable && problem) this.dialog.addClass(problem);
    }
    this.dialog.resize();
  }
}
