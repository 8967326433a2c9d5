import {
  Component,
  type ElementRef,
  effect,
  inject,
  input,
  type OnDestroy,
  output,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { preventTouchClick } from "@/vrx-ui/pointer/touchClick";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** The platform's list of one service's projects, with words for an empty list and for a failed one. */
@Component({
  selector: "project-tiles",
  imports: [MessagePipe],
  template: `
    @if (hasFailed()) {
      <p role="alert">
        {{ "app.project.list.failed" | message }}
        <button type="button" class="link" (click)="refresh()">{{ "app.project.list.retry" | message }}</button>
      </p>
    } @else if (count() === 0) {
      <p>{{ "app.project.list.empty" | message }}</p>
    }
    <div [hidden]="!count()">
      <div #list class="list" [id]="listId()" [attr.aria-label]="label()"></div>
    </div>
  `,
  styles: `
    :host { display: block; }
    p { color: var(--ink-soft); }
    .list { margin: 0 calc(-1 * var(--s3)); border: 0; background: none; }
    .list.horizontal { height: 304px; }
  `,
})
export class ProjectTiles implements OnDestroy {
  private readonly isTablet = inject(VistrelXApp).device === "tablet";
  private readonly element = viewChild.required<ElementRef<HTMLElement>>("list");
  private widget: qem.project.ProjectList | null = null;
  private isDestroyed = false;

  readonly service = input.required<qem.project.ProjectService>();
  readonly listId = input.required<string>();
  readonly label = input.required<string>();
  readonly chosen = output<qem.project.ProjectDescriptor>();

  /** Null until the projects have been listed. */
  protected readonly count = signal<number | null>(null);
  protected readonly hasFailed = signal(false);

  constructor() {
    effect(() => {
      this.service();
      untracked(() => this.refresh());
    });
  }

  async refresh(): Promise<void> {
    this.hasFailed.set(false);
    try {
      await qem.loadLateScript();
    } catch (error) {
      console.warn("The list of projects could not be loaded:", error);
      this.hasFailed.set(true);
      return;
    }
    if (this.isDestroyed) return;
    if (this.widget) return this.widget.updateList();
    this.widget = this.createWidget();
    this.widget.setProjectService(this.service());
  }

  ngOnDestroy(): void {
    this.isDestroyed = true;
    this.widget?.destroy();
  }

  private createWidget(): qem.project.ProjectList {
    const element = this.element().nativeElement;
    const list = new qem.project.ProjectList(element);
    preventTouchClick(element);
    if (this.isTablet) list.setOrientation(nuvel.Orientation.HORIZONTAL);
    else list.setAutoHeight(true);
    list.setImageSize(this.isTablet ? 280 : 240);
    list.onItemTap().add((tap) => this.chosen.emit(tap.getItem()));
    list.onProjectsLoaded().add(() => this.count.set(list.getItemCount()));
    list.onLoadFailed().add(() => this.hasFailed.set(true));
    return list;
  }
}
