import { Component, computed, effect, input, signal } from "@angular/core";
import { ToolbarMenuWrapper } from "../../../shared/toolbarMenu/ToolbarMenuWrapper";
import { downgrade } from "../../../utils/bridge/marks";
import { getPageCountChoice, PAGE_COUNT } from "./pageCount";

/** Shows the design's page count in a toolbar and offers the others. */
@downgrade()
@Component({
  selector: "button-pagecount",
  imports: [ToolbarMenuWrapper],
  template: `
    <toolbar-menu type="pagecount" [text]="choice().current?.getName()">
      <div>
        @for (step of choice().steps; track step) {
          @let isCurrent = step === choice().current;
          <button type="button" [class.active]="isCurrent" [attr.aria-current]="isCurrent"
            (click)="changePageCount(step.getId())">{{ step.getName() }}</button>
        }
      </div>
    </toolbar-menu>
  `,
  styles: `.active { background: var(--accent-tint); font-weight: 500; }`,
  host: { "[hidden]": "isHidden()" },
})
export class ButtonPagecount {
  readonly cartItem = input<qem.cart.CartItem | null>();
  readonly editor = input<qem.composer.Editor | null>();

  /** The item stays the same object when its options change; the composition does not. */
  private readonly composition = signal<qem.composition.Composition | null>(null);

  protected readonly choice = computed(() => {
    this.composition();
    return getPageCountChoice(this.cartItem());
  });
  protected readonly isHidden = computed(() => {
    const item = this.cartItem();
    if (!item?.hasOption(PAGE_COUNT)) return true;
    return item.getProduct().getOption(PAGE_COUNT)!.getValues().length < 2;
  });

  constructor() {
    effect((onCleanup) => {
      const editor = this.editor();
      if (!editor || editor.isDestroyed()) return;
      editor.onSetComposition().add(this.updatePageCountButton, this);
      this.updatePageCountButton(editor.getComposition());
      onCleanup(() => {
        if (!editor.isDestroyed())
          editor.onSetComposition().remove(this.updatePageCountButton, this);
      });
    });
  }

  /** A copy takes the value, since other options may have to follow it. */
  changePageCount(id: string): void {
    const copy = this.cartItem()?.clone();
    if (!copy) return;
    copy.setOptionValue(PAGE_COUNT, id);
    this.editor()?.changeOptions(copy.getOptions());
  }

  private updatePageCountButton(composition: qem.composition.Composition | null): void {
    this.composition.set(composition);
  }
}
