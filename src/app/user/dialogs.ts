import type { DialogOptions } from "../services/dialog/DialogService";
import "./login/LoginDialog";
import "./registration/RegistrationDialog";
import "../shared/pages/pages.css";
import "./user.css";

function dialogOf(element: string): DialogOptions {
  return {
    template: `<${element}></${element}>`,
    plain: true,
    center: true,
    focusAnswer: false,
    className: element,
    ariaLabelledById: `${element}-title`,
  };
}

export const loginDialog = dialogOf("login-dialog");
export const registrationDialog = dialogOf("registration-dialog");
