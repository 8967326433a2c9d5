import { ChangeDetectionStrategy, Component, Input, type OnDestroy, signal } from "@angular/core";
import { FAST } from "@/vrx-ui/durations";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { enter, leave } from "@/vrx-ui/motion";
import { Element } from "@/zirca-ui/Element";

/** A clear box over one element, around which the screen is dimmed. */
@Component({
  selector: "tutorial-highlighter",
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let box = rect();
    <div [style.left.px]="box?.x" [style.top.px]="box?.y" [style.width.px]="box?.width" [style.height.px]="box?.height"></div>
  `,
  styles: `
    :host, div { position: fixed; z-index: 99; pointer-events: none; }
    div { border-radius: 5px; box-shadow: 0 0 0 9999px rgb(0 0 0 / 40%); }
  `,
  host: { "(window:resize)": "updateRectangle()" },
})
export class TutorialHighlighter implements OnDestroy {
  private readonly host = injectHostElement();
  private anchor: Element | null = null;
  private spacing = 0;

  readonly rect = signal<DOMRect | null>(null);

  constructor() {
    enter(this.host, { opacity: 0 }, FAST);
  }

  get anchorElement(): HTMLElement | null {
    return this.anchor?.valueOf() ?? null;
  }

  @Input() set anchorElement(element: HTMLElement | null) {
    this.anchor?.onResize.disconnect(this.updateRectangle, this);
    this.anchor = element && Element.from(element);
    this.anchor?.onResize.connect(this.updateRectangle, this);
    this.updateRectangle();
  }

  /** Pixels on every side. */
  @Input() set padding(padding: number) {
    this.spacing = padding;
    this.updateRectangle();
  }

  updateRectangle(): void {
    const box = this.anchorElement?.getBoundingClientRect();
    const by = this.spacing;
    this.rect.set(
      box ? new DOMRect(box.x - by, box.y - by, box.width + 2 * by, box.height + 2 * by) : null,
    );
  }

  /** To be awaited before it is destroyed, which takes its element away at once. */
  fadeOut(): Promise<void> {
    return leave(this.host, { opacity: 0 }, FAST);
  }

  ngOnDestroy(): void {
    this.anchor?.onResize.disconnect(this.updateRectangle, this);
  }
}
