import { Alignment } from "../../composition";
import { RuledAction } from "../actions/ruled-action";
import type { TextEditor } from "./text-editor";

abstract class TextEditorStyleAction extends RuledAction {
  constructor(name: string, editor: TextEditor, style: number) {
    const isDown = () => (editor.getFont().getStyle() & style) !== 0;
    super(name, {
      isEnabled: () => editor.isStyleOptional(style),
      isDown,
      run: () => editor.setStyle(style, !isDown()),
    });
  }
}

export class TextEditorSetBoldAction extends TextEditorStyleAction {
  constructor(editor: TextEditor) {
    super("bold", editor, nuvel.Font.BOLD);
  }
}

export class TextEditorSetItalicAction extends TextEditorStyleAction {
  constructor(editor: TextEditor) {
    super("italic", editor, nuvel.Font.ITALIC);
  }
}

const ALIGNMENT_NAMES = {
  [Alignment.START]: "alignLeft",
  [Alignment.MIDDLE]: "alignCenter",
  [Alignment.END]: "alignRight",
};

export class TextEditorSetAlignmentAction extends RuledAction {
  constructor(editor: TextEditor, alignment: Alignment) {
    super(ALIGNMENT_NAMES[alignment], {
      isEnabled: () => true,
      isDown: () => editor.getAlignment() === alignment,
      run: () => editor.setAlignment(alignment),
    });
  }
}
