import { AddPictureButtonDirective } from "./AddPictureButtonDirective";
import { AddStickerButtonDirective } from "./AddStickerButtonDirective";
import { AddTextButtonDirective } from "./AddTextButtonDirective";
import { BringElementToFrontButtonDirective } from "./BringElementToFrontButtonDirective";
import { ClearBackgroundButtonDirective } from "./ClearBackgroundButtonDirective";
import { EditTextButtonDirective } from "./EditTextButtonDirective";
import { MaximizeElementButtonDirective } from "./MaximizeElementButtonDirective";
import { MirrorElementButtonDirective } from "./MirrorElementButtonDirective";
import { MirrorPageButtonDirective } from "./MirrorPageButtonDirective";
import { RemoveElementButtonDirective } from "./RemoveElementButtonDirective";
import { SendElementToBackButtonDirective } from "./SendElementToBackButtonDirective";
import { UnmaximizeElementButtonDirective } from "./UnmaximizeElementButtonDirective";

export const ELEMENT_DIRECTIVES = [
  AddPictureButtonDirective,
  AddStickerButtonDirective,
  AddTextButtonDirective,
  BringElementToFrontButtonDirective,
  ClearBackgroundButtonDirective,
  EditTextButtonDirective,
  MaximizeElementButtonDirective,
  MirrorElementButtonDirective,
  MirrorPageButtonDirective,
  RemoveElementButtonDirective,
  SendElementToBackButtonDirective,
  UnmaximizeElementButtonDirective,
] as const;
