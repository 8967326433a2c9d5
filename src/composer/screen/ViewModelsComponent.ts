import { Component, EventEmitter, Input, type OnDestroy, Output, signal } from "@angular/core";
import type { Editor } from "../editor/Editor";
import type { ComposerComponent } from "./ComposerComponent";
import { I18NPipe } from "./I18NPipe";
import * as icons from "./icons";

/** The id of an editing model, or one of the two kinds of preview. */
interface Entry {
  readonly id: string;
  readonly usage: "edit" | "preview" | "preview3D";
}

const ICONS = new Map([
  ["edit", icons.edit],
  ["expanded", icons.expanded],
  ["collapsed", icons.collapsed],
  ["preview", icons.preview],
  ["preview3D", icons.preview3D],
]);

/** A row of buttons that switch between the editing views of a project and its preview. */
@Component({
  selector: "composer-view-models",
  imports: [I18NPipe],
  template: `
    @for (entry of entries(); track entry.usage + entry.id) {
      @let key = "composer.viewModels." + entry.id;
      <button
        type="button"
        [class]="entry.id"
        [class.active]="isActive(entry)"
        [style.background-image]="getIcon(entry)"
        [title]="key + '.tooltip' | i18n"
        [attr.aria-pressed]="isActive(entry)"
        [attr.test-role]="'zoduRazer-viewMode-' + entry.id"
        (click)="choose(entry)"
      >{{ key | i18n }}</button>
    }
  `,
  styles: `
    :host { display: inline-flex; }
    button {
      box-sizing: border-box;
      width: 38px;
      height: 33px;
      padding: 0;
      border: 1px solid #b4b6b9;
      border-right-width: 0;
      border-radius: 0;
      background: #edeeef center / contain no-repeat;
      font-size: 0;
      cursor: pointer;
    }
    button:first-child { border-top-left-radius: 3px; border-bottom-left-radius: 3px; }
    button:last-child { border-right-width: 1px; border-top-right-radius: 3px; border-bottom-right-radius: 3px; }
    button:hover { border-color: #3e88f7; background-color: #eef4fc; }
    button.active { border-color: #3f4245; background-color: #3f4245; }
    @media (pointer: coarse) {
      button { position: relative; }
      button::after { content: ""; position: absolute; inset: -7px -1px; }
      button:first-child::after { left: -7px; }
      button:last-child::after { right: -7px; }
    }
  `,
})
export class ViewModelsComponent implements OnDestroy {
  @Output("select") readonly onSelect = new EventEmitter<string>();

  protected readonly entries = signal<readonly Entry[]>([]);
  private editor: Editor | null = null;

  @Input()
  set composer(composer: ComposerComponent | null | undefined) {
    const editor = composer?.getEditor() ?? null;
    if (editor === this.editor) return;
    this.editor?.onViewModelsChange.disconnect(this.updateViewModels, this);
    this.editor = editor;
    editor?.onViewModelsChange.connect(this.updateViewModels, this);
    this.updateViewModels();
  }

  ngOnDestroy(): void {
    this.composer = null;
  }

  protected isActive({ id, usage }: Entry): boolean {
    const { editor } = this;
    if (editor === null) return false;
    if (usage === "edit") return !editor.isPreview() && editor.getViewModelId() === id;
    return usage === "preview" ? editor.isPreview2D() : editor.isPreview3D();
  }

  protected getIcon(entry: Entry): string | null {
    const icon = ICONS.get(entry.id);
    return icon ? `url("${icon(this.isActive(entry) ? "white" : "#3f4245")}")` : null;
  }

  protected choose({ id, usage }: Entry): void {
    const { editor } = this;
    if (editor === null) return;
    if (usage === "edit") {
      editor.setPreview(false);
      editor.selectViewModel(id);
    } else {
      editor.selectViewModel(editor.getViewModels().getFirst(usage).getId());
      editor.setPreview(true);
    }
    this.onSelect.emit(id);
  }

  private updateViewModels(): void {
    const models = this.editor?.getViewModels();
    const entries = (models?.getAll("edit") ?? []).map(
      (model): Entry => ({ id: model.getId(), usage: "edit" }),
    );
    const usage = (["preview3D", "preview"] as const).find((kind) => models?.has(kind));
    this.entries.set(usage ? [...entries, { id: usage, usage }] : entries);
  }
}
