import { DestroyRef, Directive, inject, input } from "@angular/core";
import { PopoverComponent } from "@/vrx-ui/overlay/PopoverComponent";
import { onHostTap } from "@/vrx-ui/pointer/TapDirective";
import { DynamicComponentsService } from "../DynamicComponentsService";
import { TutorialBubbleContentComponent } from "./TutorialBubbleContentComponent";

/** Shows a hint where its element is tapped. The bubble keeps the text and width of the first tap. */
@Directive({ selector: "[tapHint]" })
export class TapHintDirective {
  readonly tapHint = input("");
  /** Pixels. */
  readonly tapHintMaxWidth = input(300);

  private readonly components = inject(DynamicComponentsService);
  private readonly life = inject(DestroyRef);
  private bubble?: PopoverComponent;

  constructor() {
    onHostTap((tap) => {
      this.bubble ??= this.createBubble();
      this.bubble.openAtPosition(tap.getPosition());
    });
  }

  private createBubble(): PopoverComponent {
    const content = this.components.createComponent({
      componentType: TutorialBubbleContentComponent,
      inputs: { text: this.tapHint(), maxWidth: this.tapHintMaxWidth() },
      forceDetectChanges: true,
    });
    const bubble = this.components.createComponent({
      componentType: PopoverComponent,
      childNodes: [[content.location.nativeElement]],
      forceDetectChanges: true,
    });
    this.life.onDestroy(() => {
      bubble.destroy();
      content.destroy();
    });
    return bubble.instance;
  }
}
