import { computed, Directive, inject, input, output } from "@angular/core";
import type { TextElement } from "@/composer/composition/TextElement";
import { onHostTap } from "@/vrx-ui/pointer/TapDirective";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { type ComposerInput, observe } from "../leftMenu/editorState";
import { TextElementService } from "./TextElementService";

/** A tap on its host adds an empty text, in the look last chosen, to the editor's target page. */
@Directive({ selector: "[addText][composer]", exportAs: "addText" })
export class AddTextDirective {
  private readonly texts = inject(TextElementService);
  private readonly toaster = inject(ToasterService);

  readonly composer = input<ComposerInput>();
  readonly disableAddText = input(false);
  readonly onTextElementAdded = output<TextElement>();

  private readonly editor = computed(() => this.composer()?.getEditor());
  private readonly targetPage = observe(
    () => [this.editor()?.onPageSelectionChange, this.editor()?.onTargetPageChange],
    () => this.editor()?.getTargetPage(),
  );

  constructor() {
    onHostTap(() => {
      if (this.disableAddText()) return;
      if (this.canAddText) this.addText();
      else this.tellThatPageIsFull();
    });
  }

  get canAddText(): boolean {
    return this.targetPage()?.isAllowed("add-texts") ?? false;
  }

  /** Of a page that takes no further texts; else 0. */
  get maxTextElements(): number {
    return this.canAddText ? 0 : (this.targetPage()?.getTextElements().length ?? 0);
  }

  private tellThatPageIsFull(): void {
    const message = nuvel.message("app.simpleProducts.addText.full");
    // In place of the one that another press has brought.
    this.toaster.showSimpleMessageToast(message, undefined, true);
  }

  private async addText(): Promise<void> {
    const editor = this.editor();
    const page = editor?.getTargetPage();
    if (!editor || !page) return;
    // Its own undo step, however soon it follows another: it may be taken back unasked.
    editor.getTransactionManager()?.mark();
    const element = page.addTextElement();
    await this.texts.setText(element, "");
    await this.texts.initLastUsedValues(element);
    editor.setSelectedElement(element);
    editor.getTransactionManager()?.commit();
    this.onTextElementAdded.emit(element);
  }
}
