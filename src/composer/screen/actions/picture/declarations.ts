import { ClearFrameButtonDirective } from "./ClearFrameButtonDirective";
import { ClearPictureButtonDirective } from "./ClearPictureButtonDirective";
import { CropRotateSliderDirective } from "./CropRotateSliderDirective";
import { CropZoomSliderDirective } from "./CropZoomSliderDirective";
import { ResetPictureButtonDirective } from "./ResetPictureButtonDirective";
import { RotatePictureButtonDirective } from "./RotatePictureButtonDirective";
import { SetFrameButtonDirective } from "./SetFrameButtonDirective";
import { SetPictureButtonDirective } from "./SetPictureButtonDirective";

export const PICTURE_DIRECTIVES = [
  ClearFrameButtonDirective,
  ClearPictureButtonDirective,
  CropRotateSliderDirective,
  CropZoomSliderDirective,
  ResetPictureButtonDirective,
  RotatePictureButtonDirective,
  SetFrameButtonDirective,
  SetPictureButtonDirective,
] as const;
