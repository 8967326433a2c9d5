import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Input,
  inject,
  type OnDestroy,
} from "@angular/core";
import { IllegalStateError } from "@/zirca/errors";
import { clamp } from "@/zirca/math";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { Editor } from "../editor/Editor";
import type { ElementControls } from "../editor/ElementControls";
import type { ComposerComponent } from "./ComposerComponent";

// In CSS pixels.
const GAP_BELOW_ELEMENT = 10;
const EDITOR_MARGIN = 5;

/** A box for a screen's controls that floats below the selected element. Its parent is positioned. */
@Component({
  selector: "composer-element-controls",
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: "<ng-content />",
  styles: `
    :host {
      position: absolute;
      z-index: 1000;
      display: none;
      margin-top: 8px;
      padding: 8px;
      border: 2px solid #649200;
      border-radius: 10px;
      background: #8dd000;
      color: white;
    }
    :host(.visible) { display: block; }
    :host::before {
      position: absolute;
      bottom: 100%;
      left: calc(50% - 8px);
      border: 8px solid transparent;
      border-bottom-color: #649200;
      content: "";
    }
  `,
})
export class ElementControlsComponent implements OnDestroy {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private editor: Editor | null = null;

  @Input()
  set composer(composer: ComposerComponent | null | undefined) {
    this.editor?.onElementControls.disconnect(this.update, this);
    this.editor = composer?.getEditor() ?? null;
    this.editor?.onElementControls.connect(this.update, this);
  }

  ngOnDestroy(): void {
    this.composer = null;
  }

  private update(controls: ElementControls): void {
    const { host } = this;
    const parent = host.parentElement;
    if (parent === null) throw new IllegalStateError("parentElement not found");
    const bounds = controls.isVisible() ? controls.getElementBounds(parent) : Rectangle.EMPTY;
    if (!host.classList.toggle("visible", !bounds.isEmpty())) return;

    const { offsetWidth: width, offsetHeight: height } = host;
    let left = bounds.getX() + (bounds.getWidth() - width) / 2;
    let top = bounds.getY() + bounds.getHeight() + GAP_BELOW_ELEMENT;
    const area = controls.getEditorBounds(parent);
    const roomX = area.getWidth() - width - 2 * EDITOR_MARGIN;
    const roomY = area.getHeight() - height - 2 * EDITOR_MARGIN;
    if (roomX > 0 && roomY > 0) {
      const { x, y } = area.getPosition().translate(EDITOR_MARGIN, EDITOR_MARGIN);
      left = clamp(left, x, x + roomX);
      top = clamp(top, y, y + roomY);
    }
    host.style.left = `${Math.round(left)}px`;
    host.style.top = `${Math.round(top)}px`;
  }
}
