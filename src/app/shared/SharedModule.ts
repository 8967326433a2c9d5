import { CommonModule } from "@angular/common";
import { NgModule } from "@angular/core";
import { FormsModule } from "@angular/forms";
import { RouterModule } from "@angular/router";
import { SvgIcon } from "@/vrx-ui/SvgIcon";
import { MainNavigation } from "../common/navigation/bar/MainNavigation";
import { NavigationLogo } from "../common/navigation/bar/NavigationLogo";
import { HeadNavigationWrapper } from "../common/navigation/head/HeadNavigationWrapper";
import { DefaultNavigationWrapper } from "../common/navigation/side/DefaultNavigationWrapper";
import { ExternalLinkDirective } from "../common/platform/ExternalLinkDirective";
import { MainLogo } from "./buttons/MainLogo";
import { ProgressMeter } from "./buttons/ProgressMeter";
import { SideNavigationToggle } from "./buttons/SideNavigationToggle";
import { NavigationHeader } from "./frame/NavigationHeader";
import { RouterOutletWrapper } from "./frame/RouterOutletWrapper";
import { ConfirmationDialog } from "./notices/ConfirmationDialog";
import { AssetUrlPipe } from "./pipes/AssetUrlPipe";
import { LocalizeDatePipe } from "./pipes/LocalizeDatePipe";
import { LocalizeTimestampPipe } from "./pipes/LocalizeTimestampPipe";

const shared = [
  SvgIcon,
  ConfirmationDialog,
  SideNavigationToggle,
  MainLogo,
  ProgressMeter,
  AssetUrlPipe,
  LocalizeDatePipe,
  LocalizeTimestampPipe,
  NavigationHeader,
  RouterOutletWrapper,
  NavigationLogo,
  MainNavigation,
  ExternalLinkDirective,
  DefaultNavigationWrapper,
  HeadNavigationWrapper,
];

/** What the screens of every feature may use. */
@NgModule({
  imports: [CommonModule, RouterModule, FormsModule, ...shared],
  exports: [CommonModule, RouterModule, FormsModule, ...shared],
})
export class SharedModule {}
