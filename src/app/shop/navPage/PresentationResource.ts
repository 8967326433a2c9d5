/*
 * Waits for the platform's late script at each change of an input, creates the widget at the first
 * complete pair of inputs and reuses it from then on.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  type OnChanges,
  type OnDestroy,
} from "@angular/core";
import "../options/platformWidgets.css";

/** The platform's presentation widget in Angular's templates. It needs a size, and shows once it has both inputs. */
@Component({
  selector: "presentation-resource",
  template: "",
  styles: ":host { display: grid; }",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PresentationResource implements OnChanges, OnDestroy {
  readonly presentationImage = input<qem.presentation.PresentationResource | null>();
  readonly varImageType = input<qem.presentation.PresentationVarImageType | null>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private widget?: qem.ui.PresentationResource;
  private isDestroyed = false;

  async ngOnChanges(): Promise<void> {
    await qem.loadLateScript();
    // Read after the wait, so that a call applies the newest inputs and not those it began with.
    const [image, type] = [this.presentationImage(), this.varImageType()];
    // The component may have gone during the wait, and a widget made now would never be destroyed.
    if (this.isDestroyed || !image || !type) return;
    this.widget ??= new qem.ui.PresentationResource();
    this.element.append(this.widget.element);
    this.widget.setPresentationVarImageType(type).setPresentationResource(image);
  }

  ngOnDestroy(): void {
    this.isDestroyed = true;
    this.widget?.destroy();
  }
}
