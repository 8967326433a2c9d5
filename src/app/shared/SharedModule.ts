import { CommonModule } from "@angular/common";
import { NgModule } from "@angular/core";
import { FormsModule } from "@angular/forms";
import { RouterModule } from "@angular/router";
import { UiModule } from "@/vrx-ui/UiModule";
import { ConfirmationDialog } from "../services/dialog/ConfirmationDialog";
import { ExternalLinkDirective } from "../services/platform/ExternalLinkDirective";
import { MainLogo } from "./buttons/MainLogo";
import { ProgressMeter } from "./buttons/ProgressMeter";
import { PushButton } from "./buttons/PushButton";
import { SegmentButton } from "./buttons/SegmentButton";
import { SegmentButtons } from "./buttons/SegmentButtons";
import { SideNavigationToggle } from "./buttons/SideNavigationToggle";
import { SvgIcon } from "./buttons/SvgIcon";
import { TouchStart } from "./buttons/TouchStart";
import { UsageCountIndicator } from "./buttons/UsageCountIndicator";
import { AutofocusDirective } from "./focus/AutofocusDirective";
import { ScrollIntoViewDirective } from "./focus/ScrollIntoViewDirective";
import { DefaultNavigationWrapper } from "./header/DefaultNavigationWrapper";
import { HeadNavigationWrapper } from "./header/HeadNavigationWrapper";
import { MainNavigation } from "./header/MainNavigation";
import { NavigationHeader } from "./header/NavigationHeader";
import { NavigationLogo } from "./header/NavigationLogo";
import { PriceExpirationNotice } from "./notices/PriceExpirationNotice";
import { TapHintDirective } from "./notices/TapHintDirective";
import { TutorialBubbleContentComponent } from "./notices/TutorialBubbleContentComponent";
import { HideOnOnlineDirective } from "./online/HideOnOnlineDirective";
import { OfflineBox } from "./online/OfflineBox";
import { OfflineNotification } from "./online/OfflineNotification";
import { PrivacyPolicyInfo } from "./online/PrivacyPolicyInfo";
import { FlyOutPanel } from "./panels/FlyOutPanel";
import { ModalConfirmBar } from "./panels/ModalConfirmBar";
import { OverlayPanel } from "./panels/OverlayPanel";
import { SplitOverlayPanel } from "./panels/SplitOverlayPanel";
import { AssetUrlPipe } from "./pipes/AssetUrlPipe";
import { FormatBytesPipe } from "./pipes/FormatBytesPipe";
import { FormatPricePipe } from "./pipes/FormatPricePipe";
import { LocalizeDatePipe } from "./pipes/LocalizeDatePipe";
import { LocalizeTimestampPipe } from "./pipes/LocalizeTimestampPipe";
import { MessagePipe } from "./pipes/MessagePipe";
import { RemoveWhitespacePipe } from "./pipes/RemoveWhitespacePipe";
import { PopOver } from "./popover/PopOver";
import { PopOverItem } from "./popover/PopOverItem";
import { PopOverToggle } from "./popover/PopOverToggle";
import { PriceInfo } from "./price/PriceInfo";
import { PanelSelector } from "./selection/PanelSelector";
import { SelectionPanel } from "./selection/SelectionPanel";
import { SelectionPanelItem } from "./selection/SelectionPanelItem";
import { CircularSlider } from "./sliders/CircularSlider";
import { NumberSpinner } from "./sliders/NumberSpinner";
import { RangeSlider } from "./sliders/RangeSlider";
import { ValueSlider } from "./sliders/ValueSlider";
import { TextKeyDirective } from "./text/TextKeyDirective";

const shared = [
  MainLogo,
  ProgressMeter,
  PushButton,
  SegmentButton,
  SegmentButtons,
  SideNavigationToggle,
  SvgIcon,
  TouchStart,
  UsageCountIndicator,
  AutofocusDirective,
  ScrollIntoViewDirective,
  NavigationHeader,
  ConfirmationDialog,
  PriceExpirationNotice,
  TapHintDirective,
  TutorialBubbleContentComponent,
  HideOnOnlineDirective,
  OfflineBox,
  OfflineNotification,
  PrivacyPolicyInfo,
  FlyOutPanel,
  ModalConfirmBar,
  OverlayPanel,
  SplitOverlayPanel,
  AssetUrlPipe,
  FormatBytesPipe,
  FormatPricePipe,
  LocalizeDatePipe,
  LocalizeTimestampPipe,
  MessagePipe,
  RemoveWhitespacePipe,
  PopOver,
  PopOverItem,
  PopOverToggle,
  PriceInfo,
  PanelSelector,
  SelectionPanel,
  SelectionPanelItem,
  CircularSlider,
  NumberSpinner,
  RangeSlider,
  ValueSlider,
  TextKeyDirective,
  NavigationLogo,
  MainNavigation,
  ExternalLinkDirective,
  DefaultNavigationWrapper,
  HeadNavigationWrapper,
];

/**
 * All shared widgets and the whole kit in one import, which also makes the widgets known to AngularJS. It is too
 * large for the first screen: start-up and the shop import the members that they use.
 */
@NgModule({
  imports: [CommonModule, RouterModule, FormsModule, UiModule, ...shared],
  exports: [CommonModule, RouterModule, FormsModule, UiModule, ...shared],
})
export class SharedModule {}
