import { NgModule } from "@angular/core";
import { AlignToViewDirective } from "./AlignToViewDirective";
import { ELEMENT_DIRECTIVES } from "./actions/element/declarations";
import { HISTORY_DIRECTIVES } from "./actions/history/declarations";
import { PICTURE_DIRECTIVES } from "./actions/picture/declarations";
import { VISIBILITY_DIRECTIVES } from "./actions/visibility/declarations";
import { ComposerComponent } from "./ComposerComponent";
import { ElementControlsComponent } from "./ElementControlsComponent";
import { I18NPipe } from "./I18NPipe";
import { ViewModelsComponent } from "./ViewModelsComponent";

const MEMBERS = [
  ComposerComponent,
  ElementControlsComponent,
  ViewModelsComponent,
  AlignToViewDirective,
  I18NPipe,
  ...ELEMENT_DIRECTIVES,
  ...PICTURE_DIRECTIVES,
  ...HISTORY_DIRECTIVES,
  ...VISIBILITY_DIRECTIVES,
] as const;

/** The editor with all its commands. Each of them can be imported alone as well. */
@NgModule({ imports: [...MEMBERS], exports: [...MEMBERS] })
export class ComposerModule {}
