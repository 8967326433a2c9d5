import type { FormGroup } from "@angular/forms";
import type { DynFormField } from "./formFields";
import type { RegistrationFormModel } from "./RegistrationFormModel";

/** The key of an error that names no field. */
const noField = "undefined";

/** Puts the reasons of a refused save on their fields, and returns the text for the form as a whole. */
export function showServerErrors(model: RegistrationFormModel, reason: unknown): string {
  if (typeof reason === "string") return reason;
  const entries = typeof reason === "object" && reason ? Object.entries(reason) : [];
  let general = "";
  let unplaced = "";
  let isAnyPlaced = false;
  for (const [key, messages] of entries) {
    if (!Array.isArray(messages)) continue;
    const [message] = messages as readonly string[];
    if (place(model, key, message)) isAnyPlaced = true;
    else if (key === noField) general = message;
    else unplaced ||= message;
  }
  // A refusal never goes without a word.
  if (general || isAnyPlaced) return general;
  return unplaced || nuvel.message("app.user.error.serverNotAvalailable");
}

/** Keys are paths, such as "address.zip" or "password.newPassword". */
function place(model: RegistrationFormModel, key: string, message: string): boolean {
  const name = key.slice(key.indexOf(".") + 1);
  if (key.split(".")[0] !== "password") {
    return refuse(model.registerForm, model.registerFormFields, name, message);
  }
  const field = name === "newPassword" ? name : "confirmPassword";
  return refuse(model.passwordForm, model.passwordFormFields, field, message);
}

function refuse(form: FormGroup, fields: readonly DynFormField[], key: string, message: string) {
  const field = fields.find((each) => each.key === key);
  if (!field) return false;
  field.error = message;
  form.controls[key].setErrors({ backend: true });
  return true;
}
