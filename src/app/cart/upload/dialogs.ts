import type { DialogOptions } from "../../services/dialog/DialogService";
import "./UploadDialogInfoTemplate";
import "./UploadProgressDialog";

export const progressDialog: DialogOptions = {
  template: "<upload-progress-dialog></upload-progress-dialog>",
  plain: true,
  center: true,
  className: "upload-progress-dialog",
  ariaLabelledById: "upload-progress-dialog-title",
  closeByEscape: false,
  closeByDocument: false,
  showClose: true,
  focusAnswer: false,
};

export const infoDialog: DialogOptions = {
  template: "<upload-dialog-info-template></upload-dialog-info-template>",
  plain: true,
  center: true,
  className: "upload-info-dialog",
  ariaLabelledById: "upload-info-dialog-title",
};
