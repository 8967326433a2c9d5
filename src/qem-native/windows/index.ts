import { publish } from "../common";
import { NativePicture } from "../common/picture";
import {
  WINDOWS_PICTURE,
  WindowsFileSystem,
  WindowsFolder,
  WindowsPicture,
  windowsFileSystem,
} from "./file-system";
import { WindowsPopupWindow } from "./popup-window";
import { WindowsProjectService } from "./project-service";
import { WindowsRuntime } from "./runtime";
import { WindowsTextImage } from "./text-image";
import { WindowsUpdateService } from "./update-service";

NativePicture.addKind(WindowsPicture, WINDOWS_PICTURE, windowsFileSystem);
publish(new WindowsRuntime(), {
  WindowsFileSystem,
  WindowsFolder,
  WindowsPicture,
  WindowsPopupWindow,
  WindowsProjectService,
  WindowsRuntime,
  WindowsTextImage,
  WindowsUpdateService,
});
