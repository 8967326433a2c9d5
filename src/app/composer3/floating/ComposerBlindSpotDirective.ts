import { Directive, Input, inject, NgZone, type OnDestroy } from "@angular/core";
import { BlindSpot } from "@/composer/editor/handles/BlindSpot";
import type { ComposerComponent } from "@/composer/screen/ComposerComponent";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { queue } from "@/zirca/function";
import { Dimension } from "@/zirca/math/Dimension";
import { Direction } from "@/zirca/math/Direction";
import { Point } from "@/zirca/math/Point";
import type { Subscription } from "@/zirca/Signal";
import { Element } from "@/zirca-ui/Element";
import { removeElementBlindSpot, setElementBlindSpot } from "./blindSpots";

/** Tells the editor what its host covers of the canvas, so that no handle ends up below it. */
@Directive({
  selector: "[composerBlindSpot]",
  exportAs: "composerBlindSpot",
  host: { "(transitionend)": "queueUpdate()" },
})
export class ComposerBlindSpotDirective implements OnDestroy {
  private readonly host = injectHostElement();
  private readonly zone = inject(NgZone);
  private readonly resizes = Element.from(this.host).onResize.subscribe(() => this.queueUpdate());
  private editorResizes?: Subscription;
  private currentComposer: ComposerComponent | null = null;
  private anchor = Direction.CENTER;

  /** The edge or corner that the host keeps to, such as "south-east". */
  @Input()
  set composerBlindSpot(name: string) {
    this.anchor = Direction.valueOf(name);
    this.queueUpdate();
  }

  @Input()
  set composer(composer: ComposerComponent | null | undefined) {
    this.editorResizes?.unsubscribe();
    this.currentComposer = composer ?? null;
    this.editorResizes = composer?.getEditor().onResize.subscribe(() => this.queueUpdate());
    this.queueUpdate();
  }

  ngOnDestroy(): void {
    this.resizes.unsubscribe();
    if (this.currentComposer) removeElementBlindSpot(this.host, this.currentComposer);
    this.composer = null;
  }

  update(): void {
    const composer = this.currentComposer;
    if (!composer) return;
    const blindSpot = this.getBlindSpot();
    if (blindSpot) setElementBlindSpot(this.host, blindSpot, composer);
    else removeElementBlindSpot(this.host, composer);
  }

  getBlindSpot(): BlindSpot | null {
    const { anchor } = this;
    const editor = this.currentComposer?.getEditor().getBounds("window");
    const control = this.host.getBoundingClientRect();
    if (!editor || editor.isEmpty() || control.width === 0 || control.height === 0) return null;

    let [gapX, gapY] = [0, 0];
    if (anchor & Direction.WEST) gapX = control.left - editor.getX();
    if (anchor & Direction.EAST) gapX = editor.getX() + editor.getWidth() - control.right;
    if (anchor & Direction.NORTH) gapY = control.top - editor.getY();
    if (anchor & Direction.SOUTH) gapY = editor.getY() + editor.getHeight() - control.bottom;
    return new BlindSpot(
      anchor,
      new Point(gapX, gapY),
      new Dimension(control.width, control.height),
    );
  }

  /** Measured while the screen is being built, each control would have it laid out once more. */
  queueUpdate(): void {
    this.zone.runOutsideAngular(() => queue(this.update, this));
  }
}
