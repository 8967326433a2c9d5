import { CopyElementButtonDirective } from "./CopyElementButtonDirective";
import { CutElementButtonDirective } from "./CutElementButtonDirective";
import { NextPageButtonDirective } from "./NextPageButtonDirective";
import { NextViewButtonDirective } from "./NextViewButtonDirective";
import { PasteElementButtonDirective } from "./PasteElementButtonDirective";
import { PreviousPageButtonDirective } from "./PreviousPageButtonDirective";
import { PreviousViewButtonDirective } from "./PreviousViewButtonDirective";
import { RedoButtonDirective } from "./RedoButtonDirective";
import { UndoButtonDirective } from "./UndoButtonDirective";

export const HISTORY_DIRECTIVES = [
  CopyElementButtonDirective,
  CutElementButtonDirective,
  NextPageButtonDirective,
  NextViewButtonDirective,
  PasteElementButtonDirective,
  PreviousPageButtonDirective,
  PreviousViewButtonDirective,
  RedoButtonDirective,
  UndoButtonDirective,
] as const;
