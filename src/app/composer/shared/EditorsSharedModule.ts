import { NgModule } from "@angular/core";
import { ImageSelectionPopOver } from "../pictures/ImageSelectionPopOver";
import { PictureList } from "../pictures/PictureList";
import "../pictures/registrations";
import { SelectedImagesList } from "../pictures/SelectedImagesList";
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
];

/** The widgets that the older editors share, in one import, which also makes them known to AngularJS. */
@NgModule({ imports: widgets, exports: widgets })
export class EditorsSharedModule {}
