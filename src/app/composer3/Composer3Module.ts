import { inject, NgModule } from "@angular/core";
import { ComposerModule } from "@/composer/screen/ComposerModule";
import "./dialogs/registrations";
import { KeyInterceptorService } from "../services/keyboard/KeyInterceptorService";
import { SharedModule } from "../shared/SharedModule";
import { AddElementsButtonComponent } from "./addButtons/AddElementsButtonComponent";
import { AddMorePagesButton } from "./addButtons/AddMorePagesButton";
import { AddMorePicturesButton } from "./buttons/AddMorePicturesButton";
import { DeleteIcon } from "./buttons/DeleteIcon";
import { IconButton } from "./buttons/IconButton";
import { RearrangeControlsComponent } from "./buttons/RearrangeControlsComponent";
import { ToggleOrientation } from "./buttons/ToggleOrientation";
import { ToggleOrientationButton } from "./buttons/ToggleOrientationButton";
import { ToolbarButtonComponent } from "./buttons/ToolbarButtonComponent";
import { FontsService } from "./core/FontsService";
import { ComposerBlindSpotDirective } from "./floating/ComposerBlindSpotDirective";
import { EditorUiFloatingElementDirective } from "./floating/EditorUiFloatingElementDirective";
import { OrderWarningIndicator } from "./indicators/OrderWarningIndicator";
import { PrintQualityIndicator } from "./indicators/PrintQualityIndicator";
import { NavigationActions } from "./navigationActions/NavigationActions";
import { PanelButton } from "./navigationActions/PanelButton";
import { OrderButton } from "./orderButton/OrderButton";
import { ConfirmationSlidingPanel } from "./panels/ConfirmationSlidingPanel";
import { ConfirmationSplitPanel } from "./panels/ConfirmationSplitPanel";
import { SlidingPanel } from "./panels/SlidingPanel";
import { TitledSlidingPanel } from "./panels/TitledSlidingPanel";
import { PrimaryLogo } from "./title/PrimaryLogo";
import { ProductAndProjectTitleComponent } from "./title/ProductAndProjectTitleComponent";
import { Composer3EditorUI } from "./ui/Composer3EditorUI";
import { ViewPreview } from "./viewPreview/ViewPreview";
import "./workflow/deltaPriceString";
import { BackgroundsMenu } from "./backgrounds/BackgroundsMenu";
import { FramesMenuComponent } from "./frames/FramesMenuComponent";
import { ImageLazyLoader } from "./frames/ImageLazyLoader";
import { LayoutsList } from "./layouts/LayoutsList";
import { CartItemOptionsComponent } from "./options/CartItemOptionsComponent";
import { GroupHeaderComponent } from "./options/GroupHeaderComponent";
import { AdjustmentFilters } from "./pictureEditors/colorCorrection/AdjustmentFilters";
import { CroppingEditor } from "./pictureEditors/cropping/CroppingEditor";
import { PictureEditorsDesktopComponent } from "./pictureEditors/desktop/PictureEditorsDesktopComponent";
import { PictureLayoutOperations } from "./pictureEditors/desktop/PictureLayoutOperations";
import { PictureEditOverlay } from "./pictureEditors/hints/PictureEditOverlay";
import { PinchOverlay } from "./pictureEditors/hints/PinchOverlay";
import { ImageFilters } from "./pictureEditors/imageFilters/ImageFilters";
import { PictureManagerComponent } from "./pictureManager/PictureManagerComponent";
import { PictureView } from "./pictureManager/PictureView";
import { StickersMenu } from "./stickers/StickersMenu";
import { AddTextDirective } from "./text/AddTextDirective";
import { TextColorSelector } from "./text/TextColorSelector";
import { TextEditorDesktopComponent } from "./text/TextEditorDesktopComponent";
import { TextEditorEditText } from "./text/TextEditorEditText";
import { TextEditorTextStyleComponent } from "./text/TextEditorTextStyleComponent";
import { WorkflowRoutingManagerService } from "./workflow/WorkflowRoutingManagerService";

const members = [
  ComposerModule,
  SharedModule,

  Composer3EditorUI,
  ConfirmationSlidingPanel,
  ConfirmationSplitPanel,
  SlidingPanel,
  TitledSlidingPanel,
  NavigationActions,
  PanelButton,
  AddMorePicturesButton,
  DeleteIcon,
  IconButton,
  RearrangeControlsComponent,
  ToggleOrientation,
  ToggleOrientationButton,
  ToolbarButtonComponent,
  ViewPreview,
  ProductAndProjectTitleComponent,
  PrimaryLogo,
  OrderButton,
  PrintQualityIndicator,
  OrderWarningIndicator,
  EditorUiFloatingElementDirective,
  ComposerBlindSpotDirective,
  AddMorePagesButton,
  AddElementsButtonComponent,

  LayoutsList,
  StickersMenu,
  BackgroundsMenu,
  FramesMenuComponent,
  ImageLazyLoader,
  AddTextDirective,
  TextEditorEditText,
  TextEditorTextStyleComponent,
  TextColorSelector,
  TextEditorDesktopComponent,
  CartItemOptionsComponent,
  GroupHeaderComponent,
  AdjustmentFilters,
  ImageFilters,
  CroppingEditor,
  PictureEditorsDesktopComponent,
  PictureLayoutOperations,
  PinchOverlay,
  PictureEditOverlay,
  PictureManagerComponent,
  PictureView,
];

/** Everything that the template of a newer editor can use, in one import. */
@NgModule({ imports: members, exports: members })
export class Composer3Module {
  constructor() {
    // Each of them starts its work when it is created.
    inject(FontsService);
    inject(KeyInterceptorService);
    inject(WorkflowRoutingManagerService);
  }
}
