import { publish } from "../common";
import { NativePicture } from "../common/picture";
import {
  convertExifOrientation,
  PHONE_PICTURE,
  PhoneFileSystem,
  PhoneFolder,
  PhonePicture,
} from "./file-system";
import { PhonePopupWindow } from "./popup-window";
import { PhoneProjectService, PhoneRuntime } from "./runtime";
import { PhoneTextImage } from "./text-image";
import { PhoneUpdateService } from "./update-service";

const runtime = new PhoneRuntime();
NativePicture.addKind(PhonePicture, PHONE_PICTURE, runtime.fileSystem);
publish(runtime, {
  convertExifOrientation,
  PhoneFileSystem,
  PhoneFolder,
  PhonePicture,
  PhonePopupWindow,
  PhoneProjectService,
  PhoneRuntime,
  PhoneTextImage,
  PhoneUpdateService,
});
