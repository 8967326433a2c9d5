import { Directive, input, output } from "@angular/core";
import type { EditablePicture } from "@/picture/EditablePicture";
import { type ComposerInput, injectIsDesktop, injectIsPortrait } from "../leftMenu/editorState";
import { LeftMenuStyles } from "../leftMenu/LeftMenuStyles";

/** A panel that changes the filters of the selected picture. The host commits. */
@Directive({ hostDirectives: [LeftMenuStyles] })
export abstract class PictureEditor {
  readonly selectedPicture = input<EditablePicture | null>();
  readonly composer = input<ComposerInput>();
  /** After each change that has reached the picture. */
  readonly onExecute = output();

  protected readonly isDesktop = injectIsDesktop();
  protected readonly isPortrait = injectIsPortrait();
}
