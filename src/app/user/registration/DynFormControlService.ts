import { Injectable } from "@angular/core";
import { FormControl, FormGroup, Validators } from "@angular/forms";
import { downgradeInjectable } from "../../utils/bridge/marks";
import type { DynFormField } from "./formFields";

/** Builds forms from descriptions of their fields. Beyond the required ones, the server checks the values. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class DynFormControlService {
  toFormGroup(fields: readonly DynFormField[]): FormGroup {
    const controls = fields.map(({ key, value, required }) => [
      key,
      new FormControl(value || "", required ? Validators.required : null),
    ]);
    return new FormGroup(Object.fromEntries(controls));
  }
}
