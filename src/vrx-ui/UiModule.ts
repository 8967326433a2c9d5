/*
 * Gathers the kit's components, directives and the asset pipe, together with the Angular modules
 * they are used with, into one importable module. Both lists below go into its imports and its
 * exports alike, so a template whose component or module imports `UiModule` can use everything in
 * them. Its providers add the toaster service and switch the CDK overlays' use of the browser's
 * popover feature off by default. The constructor adds one global style rule, so creating the
 * module has an effect on the page beyond dependency injection.
 */
import { LayoutModule } from "@angular/cdk/layout";
import { OVERLAY_DEFAULT_CONFIG, OverlayModule } from "@angular/cdk/overlay";
import { PortalModule } from "@angular/cdk/portal";
import { ScrollingModule } from "@angular/cdk/scrolling";
import { NgModule } from "@angular/core";
import { FormsModule } from "@angular/forms";
import { injectGlobal } from "@emotion/css";
import { AssetUrlPipe } from "./AssetUrlPipe";
import { BrandingDirective } from "./branding/BrandingDirective";
import { BrandingEditorComponent } from "./branding/BrandingEditorComponent";
import { ButtonComponent } from "./button/ButtonComponent";
import { FloatingButtonComponent } from "./button/floating/FloatingButtonComponent";
import { ButtonLayoutDirectives } from "./button/layout/ButtonLayoutDirectives";
import { ToggleButtonComponent } from "./button/ToggleButtonComponent";
import { ToolbarButtonComponent } from "./button/ToolbarButtonComponent";
import { ButtonToggleComponent } from "./button/toggle/ButtonToggleComponent";
import { ButtonToggleGroupComponent } from "./button/toggle/ButtonToggleGroupComponent";
import { ColorSliderComponent } from "./color/ColorSliderComponent";
import { ShadeColorSelectorComponent } from "./color/ShadeColorSelectorComponent";
import { SimpleColorSelectorComponent } from "./color/SimpleColorSelectorComponent";
import { DragDropContainerDirective } from "./drag/DragDropContainerDirective";
import { DragDropDirective } from "./drag/DragDropDirective";
import { DropzoneDirective } from "./drag/DropzoneDirective";
import { DraggableDirective } from "./draggable/DraggableDirective";
import { EditInPlaceDirective } from "./edit/EditInPlaceDirective";
import { ExpansionPanelComponent } from "./expansion/ExpansionPanelComponent";
import { GridComponent } from "./grid/GridComponent";
import { SvgIconComponent } from "./icon/SvgIconComponent";
import { LazyLoadingContainerDirective } from "./lazy/LazyLoadingContainerDirective";
import { LazyLoadingImgDirective } from "./lazy/LazyLoadingImgDirective";
import { ConnectedOverlayTrigger } from "./overlay/ConnectedOverlayTrigger";
import { PopoverComponent } from "./overlay/PopoverComponent";
import { ParallaxDirective } from "./parallax/ParallaxDirective";
import { pointerDirectives } from "./pointer/pointerDirectives";
import { ReorderAnimationContainerDirective } from "./reorder/ReorderAnimationContainerDirective";
import { ReorderAnimationDirective } from "./reorder/ReorderAnimationDirective";
import { HeaderHeightDirective } from "./responsive/HeaderHeightDirective";
import { SearchBarComponent } from "./search/SearchBarComponent";
import { OptionComponent } from "./select/OptionComponent";
import { SelectComponent } from "./select/SelectComponent";
import { SelectDropdown } from "./select/SelectDropdown";
import { SelectionIndicatorComponent } from "./selectionList/SelectionIndicatorComponent";
import { SelectionListActionDirective } from "./selectionList/SelectionListActionDirective";
import { SelectionListComponent } from "./selectionList/SelectionListComponent";
import { SelectionListControlsComponent } from "./selectionList/SelectionListControlsComponent";
import { SelectionListItemComponent } from "./selectionList/SelectionListItemComponent";
import { BottomSheetComponent } from "./sheet/BottomSheetComponent";
import { ConnectedSheetMenuComponent } from "./sheet/ConnectedSheetMenuComponent";
import { ModalBarButtonComponent } from "./sheet/ModalBarButtonComponent";
import { ModalBarComponent } from "./sheet/ModalBarComponent";
import { SheetMenuComponent } from "./sheet/SheetMenuComponent";
import { SheetMenuItemComponent } from "./sheet/SheetMenuItemComponent";
import { SliderComponent } from "./slider/SliderComponent";
import { NumberStepperComponent } from "./stepper/NumberStepperComponent";
import { TabComponent } from "./tabs/TabComponent";
import { TabGroupComponent } from "./tabs/TabGroupComponent";
import { SimpleMessageToastComponent } from "./toast/SimpleMessageToastComponent";
import { SimpleUndoToastComponent } from "./toast/SimpleUndoToastComponent";
import { ToastContainerComponent } from "./toast/ToastContainerComponent";
import { ToasterService } from "./toast/ToasterService";
import { ScrollIndicatorDirective } from "./touch/ScrollIndicatorDirective";
import { SoftKeyboardResizeHelper } from "./touch/SoftKeyboardResizeHelper";
import { SwipeableDirective } from "./touch/SwipeableDirective";

/**
 * Exported again as well as imported, so a screen gets `ngModel`, the CDK's portals, overlays and
 * virtual scrolling from `UiModule` without importing them itself. Removing a module here can
 * therefore break the templates of screens that rely on it, even if no widget of the kit needs it.
 */
const frameworkModules = [FormsModule, LayoutModule, OverlayModule, PortalModule, ScrollingModule];

/**
 * The module declares nothing itself, so each entry has to be standalone, and Angular exports a
 * component, directive or pipe only if it is imported too; one list for both keeps the two in
 * step. The first two entries are spread arrays, so what is added to them is exported without a
 * change here. Any other new widget has to be named here before screens can use it through
 * `UiModule`; importing its class at the top isn't enough. `TextPlaceholderPipe` and `SvgIcon`
 * aren't named here, so a template using them needs its own import.
 */
const exportedComponents = [
  ...pointerDirectives,
  ...ButtonLayoutDirectives,
  AssetUrlPipe,
  BrandingDirective,
  BrandingEditorComponent,
  ButtonComponent,
  ToggleButtonComponent,
  ToolbarButtonComponent,
  FloatingButtonComponent,
  ButtonToggleComponent,
  ButtonToggleGroupComponent,
  ColorSliderComponent,
  ShadeColorSelectorComponent,
  SimpleColorSelectorComponent,
  DragDropContainerDirective,
  DragDropDirective,
  DropzoneDirective,
  DraggableDirective,
  EditInPlaceDirective,
  ExpansionPanelComponent,
  GridComponent,
  SvgIconComponent,
  LazyLoadingContainerDirective,
  LazyLoadingImgDirective,
  ConnectedOverlayTrigger,
  PopoverComponent,
  ParallaxDirective,
  ReorderAnimationContainerDirective,
  ReorderAnimationDirective,
  HeaderHeightDirective,
  SearchBarComponent,
  OptionComponent,
  SelectComponent,
  SelectDropdown,
  SelectionIndicatorComponent,
  SelectionListActionDirective,
  SelectionListComponent,
  SelectionListControlsComponent,
  SelectionListItemComponent,
  BottomSheetComponent,
  ConnectedSheetMenuComponent,
  ModalBarButtonComponent,
  ModalBarComponent,
  SheetMenuComponent,
  SheetMenuItemComponent,
  SliderComponent,
  NumberStepperComponent,
  TabComponent,
  TabGroupComponent,
  SimpleMessageToastComponent,
  SimpleUndoToastComponent,
  ToastContainerComponent,
  ScrollIndicatorDirective,
  SoftKeyboardResizeHelper,
  SwipeableDirective,
];

/** The whole kit, for screens that load late and use much of it. Others import the single widgets. */
@NgModule({
  imports: [...frameworkModules, ...exportedComponents],
  exports: [...frameworkModules, ...exportedComponents],
  providers: [ToasterService, { provide: OVERLAY_DEFAULT_CONFIG, useValue: { usePopover: false } }],
})
export class UiModule {
  /**
   * Runs whenever an injector creates the module, which for a lazily loaded module that imports
   * this one happens on loading. Emotion remembers the rules it has inserted by their hash, so a
   * second instance adds no duplicate. Being global, the rule reaches elements in any component's
   * template, which scoped component styles would not, and `!important` lets it win over an
   * ordinary `display` that a widget sets for itself. Importing a single widget doesn't by itself
   * run this.
   */
  constructor() {
    // The overlay layer brings its own rules.
    injectGlobal({ ".ui-displayNone": { display: "none !important" } });
  }
}
