import type { Editor } from "./editor";
import { EditorLink } from "./editor-link";

/** A hint that shows while the edges of the shown view are cut off in production. */
export class BleedInfo extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.composer.BleedInfo");
  }

  private readonly link = new EditorLink(this, (editor) => [[editor.onViewChanged(), this.update]]);

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.setEditor(nuvel.ui.get<Editor>(this.getData("editor")));
  }

  setEditor(editor: Editor | null): void {
    this.link.set(editor);
    this.update();
  }

  private update(): void {
    this.setShown(Boolean(this.link.get()?.getView()?.getBleedOverlay()));
  }
}
