import { publish } from "../common";
import { NativePicture } from "../common/picture";
import { ErrorCode, rejectWrapper } from "./container";
import {
  OSX_PICTURE,
  OSXFileSystem,
  OSXFolder,
  OSXPicture,
  osxFileSystem,
  uploadFile,
} from "./file-system";
import { menu } from "./menu";
import { OSXPopupWindow } from "./popup-window";
import { OSXProjectExtension } from "./project-extension";
import { OSXProjectService } from "./project-service";
import { OSXRuntime } from "./runtime";
import { OSXTextImage } from "./text-image";
import { OSXToaster } from "./toaster";
import { OSXUpdateService } from "./update-service";

const runtime = new OSXRuntime();
NativePicture.addKind(OSXPicture, OSX_PICTURE, osxFileSystem);
publish(runtime, {
  ErrorCode,
  file: { uploadFile },
  menu,
  OSXFileSystem,
  OSXFolder,
  OSXPicture,
  OSXPopupWindow,
  OSXProjectExtension,
  OSXProjectService,
  OSXRuntime,
  OSXTextImage,
  OSXToaster,
  OSXUpdateService,
  osxFileSystem,
  osxProjectExtension: runtime.projectExtension,
  rejectWrapper,
});
