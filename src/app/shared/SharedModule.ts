import { CommonModule } from "@angular/common";
import { NgModule } from "@angular/core";
import { FormsModule } from "@angular/forms";
import { RouterModule } from "@angular/router";
import { SvgIcon } from "@/vrx-ui/SvgIcon";
import { ExternalLinkDirective } from "../common/platform/ExternalLinkDirective";
import { ConfirmationDialog } from "./ConfirmationDialog";
import { NavigationHeader } from "./NavigationHeader";
import { ProgressMeter } from "./ProgressMeter";
import { AssetUrlPipe } from "./pipes/AssetUrlPipe";
import { LocalizeDatePipe } from "./pipes/LocalizeDatePipe";
import { LocalizeTimestampPipe } from "./pipes/LocalizeTimestampPipe";
import { RouterOutletWrapper } from "./RouterOutletWrapper";

const shared = [
  SvgIcon,
  ConfirmationDialog,
  ProgressMeter,
  AssetUrlPipe,
  LocalizeDatePipe,
  LocalizeTimestampPipe,
  NavigationHeader,
  RouterOutletWrapper,
  ExternalLinkDirective,
];

/** What the screens of every feature may use. */
@NgModule({
  imports: [CommonModule, RouterModule, FormsModule, ...shared],
  exports: [CommonModule, RouterModule, FormsModule, ...shared],
})
export class SharedModule {}
