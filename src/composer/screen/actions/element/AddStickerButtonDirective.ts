import { Directive, EventEmitter, Output } from "@angular/core";
import { AddButtonDirective } from "./AddButtonDirective";

/** Asks the screen to let the user choose a sticker. */
@Directive({ selector: "[addStickerButton][composer]" })
export class AddStickerButtonDirective extends AddButtonDirective {
  @Output() readonly addStickerButton = new EventEmitter<void>();
  protected readonly operation = "add-stickers";

  execute(): void {
    this.addStickerButton.emit();
  }
}
