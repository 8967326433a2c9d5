import { NgModule } from "@angular/core";
import { ImageSelectionPopOver } from "../pictures/ImageSelectionPopOver";
import { PictureList } from "../pictures/PictureList";
import "../pictures/registrations";
import { PictureEditorAdjustments } from "../pictureEditor/PictureEditorAdjustments";
import { PictureEditorEffects } from "../pictureEditor/PictureEditorEffects";
import { SelectedImagesList } from "../pictures/SelectedImagesList";
import { ApplyLayoutInfo } from "./editor/ApplyLayoutInfo";
import { ButtonPagecount } from "./editor/ButtonPagecount";
import { PageCountPopup } from "./editor/PageCountPopup";
import { ToolbarLabel } from "./editor/ToolbarLabel";
import { ButtonActionDirective } from "./pictureList/ButtonActionDirective";
import { FileBrowseButton } from "./pictureList/FileBrowseButton";
import { ItemsPerLineSelector } from "./pictureList/ItemsPerLineSelector";
import { MultiSelectionHelp } from "./pictureList/MultiSelectionHelp";
import { SortOrderSelector } from "./pictureList/SortOrderSelector";
import { ToggleSelectionButton } from "./pictureList/ToggleSelectionButton";

const widgets = [
  FileBrowseButton,
  ImageSelectionPopOver,
  SortOrderSelector,
  MultiSelectionHelp,
  ItemsPerLineSelector,
  SelectedImagesList,
  ButtonActionDirective,
  ToggleSelectionButton,
  PictureList,
  PictureEditorEffects,
  PictureEditorAdjustments,
  PageCountPopup,
  ButtonPagecount,
  ToolbarLabel,
  ApplyLayoutInfo,
];

/** The widgets that the older editors share, in one import, which also makes them known to AngularJS. */
@NgModule({ imports: widgets, exports: widgets })
export class EditorsSharedModule {}
