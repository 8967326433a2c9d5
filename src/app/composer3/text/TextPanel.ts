import { Directive, inject, input, type Signal } from "@angular/core";
import type { TextElement } from "@/composer/composition/TextElement";
import { observe } from "../leftMenu/editorState";
import { LeftMenuStyles } from "../leftMenu/LeftMenuStyles";
import { TextElementService } from "./TextElementService";

/** Shows and changes something of one text element. */
@Directive({ hostDirectives: [LeftMenuStyles] })
export abstract class TextPanel {
  protected readonly texts = inject(TextElementService);

  readonly textElement = input<TextElement | null>();
  /** Each change is an undo step. Else the panel around this one commits or rolls back when it closes. */
  readonly autoCommit = input<boolean | null | undefined>(false);

  /** Follows edits, undo and redo. Null without an element. */
  protected observeText<T>(read: (element: TextElement) => T): Signal<T | null> {
    return observe(
      () => [this.textElement()?.onChange, this.textElement()?.getTransactionManager()?.onChange],
      () => {
        const element = this.textElement();
        return element ? read(element) : null;
      },
    );
  }

  /** Commits only once the change has landed, which may wait for a font. */
  protected async change(edit: (element: TextElement) => Promise<void>): Promise<void> {
    const element = this.textElement();
    if (!element) return;
    await edit(element);
    if (this.autoCommit()) element.getTransactionManager()?.commit();
  }
}
