import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Input,
  inject,
  NgZone,
  type OnDestroy,
  Output,
  ViewEncapsulation,
} from "@angular/core";
import { selectPicturesPromise } from "@/picture/util/selectPictures";
import { Insets, type InsetsJSON } from "@/zirca/math/Insets";
import { commit, TransactionManager } from "@/zirca/undo/TransactionManager";
import type { PictureElement } from "../composition/PictureElement";
import { Editor } from "../editor/Editor";
import type { EditorContext } from "../editor/EditorContext";
import type { Project } from "../project/Project";
import { loading } from "./icons";

/** Hosts an editor with a history of its own. Buttons and sliders reach it by their input `composer`. */
@Component({
  selector: "composer",
  changeDetection: ChangeDetectionStrategy.OnPush,
  // The canvases are the editor's, and no part of this template.
  encapsulation: ViewEncapsulation.None,
  template: `
    @if (showLoadingIndicator) {
      <div class="composer-loading" [style.background-image]="spinner"></div>
    }
  `,
  styles: `
    :where(composer) { position: relative; display: block; isolation: isolate; }
    composer, composer canvas { outline: none; touch-action: none; -webkit-tap-highlight-color: transparent; }
    .composer-loading {
      position: absolute;
      inset: 0;
      z-index: -1;
      background: center no-repeat;
      opacity: 0;
      /* Hidden, the spinner costs no frames. */
      visibility: hidden;
      transition: opacity 1s linear, visibility 1s;
    }
    composer.loading > .composer-loading { opacity: 1; visibility: visible; }
    composer > .preview3D { opacity: 0; }
    composer > .preview3D.ready { opacity: 1; transition: opacity 1s linear; }
  `,
})
export class ComposerComponent implements OnDestroy {
  private readonly editor = createEditor(inject(ElementRef).nativeElement, inject(NgZone));

  protected readonly spinner = `url("${loading()}")`;

  @Input() showLoadingIndicator = true;
  @Output() readonly elementSelectionChange = this.editor.onElementSelectionChange;
  /** Emits in every frame of a gesture, and a template that listens is checked as often. */
  @Output() readonly selectedElementsChange = this.editor.onSelectedElementsChange;

  constructor() {
    this.editor.setTransactionManager(new TransactionManager());
    this.editor.onSelectPicture.connect(this.selectPicture, this);
  }

  @Input()
  set project(project: Project | null | undefined) {
    this.editor.setProject(project ?? null);
  }

  get printResolution(): number {
    return this.editor.getPrintResolution();
  }

  /** In pixels a millimetre. */
  @Input()
  set printResolution(resolution: number) {
    this.editor.setPrintResolution(resolution);
  }

  /** In CSS pixels; a missing side is 0. */
  @Input()
  set padding(padding: number | Partial<InsetsJSON> | Insets | null | undefined) {
    this.editor.setViewPadding(padding instanceof Insets ? padding : Insets.fromJSON(padding ?? 0));
  }

  ngOnDestroy(): void {
    this.editor.dispose();
  }

  getEditor(): Editor {
    return this.editor;
  }

  commit(): void {
    commit(this.editor);
  }

  /** A screen may choose in its own way, and name files that give no picture. */
  choosePictures = () => selectPicturesPromise();

  /** Lets the user choose one of the device's pictures for the element. */
  async selectPicture(element: PictureElement): Promise<void> {
    const pictures = await this.choosePictures();
    if (pictures.length !== 1) return;
    element.setPicture(pictures[0]);
    this.commit();
  }
}

function createEditor(host: HTMLElement, zone: NgZone): Editor {
  const context: EditorContext = {
    runUnnoticed: (operation) => zone.runOutsideAngular(operation),
    runNoticed: (operation) => zone.run(operation),
  };
  return context.runUnnoticed(() => new Editor(host, context));
}
