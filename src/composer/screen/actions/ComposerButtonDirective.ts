import { Directive, ElementRef, Input, inject, NgZone, signal } from "@angular/core";
import { Element } from "@/zirca-ui/Element";
import { ComposerDirective } from "../ComposerDirective";

/** Some screen readers send a press and a click for one activation, at most this many milliseconds apart. */
const ECHO_TIME = 30;

/** Makes its host the button of a command. */
@Directive({ host: { "(click)": "handleClick($event)" } })
export abstract class ComposerButtonDirective extends ComposerDirective {
  /** Off where the screen collects several edits, and commits or rolls them back itself. */
  @Input() commitOnExecute = true;

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly isDisabled = signal(false);
  private lastTap = Number.NEGATIVE_INFINITY;

  constructor() {
    super();
    const zone = inject(NgZone);
    zone.runOutsideAngular(() =>
      this.connections.add(Element.from(this.host).onTap, (tap) => {
        if (tap.getButton() !== 0) return;
        if (!this.disabled) zone.run(() => this.execute());
        this.lastTap = performance.now();
      }),
    );
  }

  abstract execute(): void;

  get disabled(): boolean {
    return this.isDisabled();
  }

  /** Reaches the host at once, whatever kind of element that is, and without change detection. */
  set disabled(disabled: boolean) {
    this.isDisabled.set(disabled);
    if (Reflect.get(this.host, "disabled") === disabled) return;
    Object.assign(this.host, { disabled }).toggleAttribute("disabled", disabled);
  }

  /** Keys and screen readers click without a pointer, and so without a count. */
  protected handleClick(event: MouseEvent): void {
    const isEcho = performance.now() - this.lastTap < ECHO_TIME;
    this.lastTap = Number.NEGATIVE_INFINITY;
    if (event.detail === 0 && !isEcho && !this.disabled) this.execute();
  }
}
