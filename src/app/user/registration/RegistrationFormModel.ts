import type { FormGroup } from "@angular/forms";
import { type AddressFieldInfo, byFieldName } from "../addressFields";
import { getNoSalutation } from "../salutation";
import { DynFormControlService } from "./DynFormControlService";
import {
  DropdownFormField,
  type DropdownOption,
  type DynFormField,
  TextboxFormField,
} from "./formFields";

export interface RegistrationFormModel {
  /** Empty for a new account. */
  readonly userId: string;
  readonly registerForm: FormGroup;
  readonly passwordForm: FormGroup;
  readonly registerFormFields: readonly DynFormField[];
  readonly passwordFormFields: readonly DynFormField[];
  /** Whether the customer has agreed to the newsletter so far. */
  readonly newsletterSwitch: boolean;
}

export interface RegistrationSources {
  readonly fields: readonly AddressFieldInfo[];
  readonly countries: readonly qem.user.Country[];
  readonly shippingCountries: readonly qem.user.Country[];
  readonly salutations: readonly string[];
  readonly user: qem.user.User;
  /** The account exists: its e-mail address and login name can't be changed. */
  readonly isRegistered: boolean;
  readonly hasLoginName: boolean;
  readonly needsPassword: boolean;
}

/** The value of the choice that stands for no salutation. */
export const blankSalutation = " ";

const labelOf = (name: string) => nuvel.message(`app.user.register.${name}.label`);

export function createRegistrationFormModel(sources: RegistrationSources): RegistrationFormModel {
  const { user, isRegistered, countries } = sources;
  const registerFormFields = sources.fields.map((field) => describeAddressField(field, sources));
  registerFormFields.push(
    new TextboxFormField({
      key: "email",
      type: "email",
      label: labelOf("email"),
      value: user.plainEmail,
      required: true,
      readOnly: isRegistered,
    }),
  );
  if (sources.hasLoginName) {
    // The server never tells an account's login name: required, it would keep the form from being saved.
    const state = { required: !isRegistered, readOnly: isRegistered };
    registerFormFields.push(
      new TextboxFormField({ key: "login", label: labelOf("login"), ...state }),
    );
  }

  const passwordFormFields = (["newPassword", "confirmPassword"] as const).map((key) => {
    const stored = user.password?.[key];
    return new TextboxFormField({
      key,
      type: "password",
      label: labelOf(key),
      value: stored === "null" ? "" : stored,
      required: sources.needsPassword,
      ...(key === "newPassword" && { hint: nuvel.message("app.user.register.newPassword.hint") }),
    });
  });

  const forms = new DynFormControlService();
  const registerForm = forms.toFormGroup(registerFormFields);
  const province = registerFormFields.find(({ key }) => key === "province");
  if (province instanceof DropdownFormField) {
    registerForm.get("billingCountry")?.valueChanges.subscribe((chosen: DropdownOption) => {
      province.options = provinceOptions(countries.find(({ id }) => id === chosen.id));
      registerForm.get("province")?.setValue(province.options[0] ?? "");
    });
    const control = registerForm.controls["province"];
    const isChosen = control.validator;
    // A country without provinces has none to ask for.
    control.setValidators(() =>
      province.options.length > 0 ? (isChosen?.(control) ?? null) : null,
    );
    control.updateValueAndValidity();
  }
  return {
    userId: user.id,
    registerForm,
    passwordForm: forms.toFormGroup(passwordFormFields),
    registerFormFields,
    passwordFormFields,
    newsletterSwitch: user.acceptNewsletter,
  };
}

function describeAddressField(
  { name, mandatory: required }: AddressFieldInfo,
  { user, salutations, countries, shippingCountries }: RegistrationSources,
): DynFormField {
  const { address } = user;
  const label = labelOf(`billingAddress.${name}`);
  const dropdown = (key: string, options: readonly DropdownOption[], present?: string | null) => {
    const value = options.findLast((option) => option.value === present) ?? options[0];
    return new DropdownFormField({ key, label, required, options, value });
  };
  switch (name) {
    case "salutation":
      return dropdown(name, salutations.map(salutationOption), user.salutation);
    case "country":
    case "billingCountry":
      return dropdown("billingCountry", countries.map(countryOption), address.country.name);
    case "shippingCountry":
      return dropdown(
        name,
        shippingCountries.map(countryOption),
        user.shippingAddress?.country.name,
      );
    case "province": {
      const country = countries.find((each) => each.name === address.country.name) ?? countries[0];
      return dropdown(name, provinceOptions(country), address.province);
    }
    default:
      return new TextboxFormField({
        key: name,
        label,
        required,
        value: byFieldName(address)[name] ?? "",
      });
  }
}

function salutationOption(text: string): DropdownOption {
  return { key: text, value: text === getNoSalutation() ? blankSalutation : text };
}

function countryOption({ title, name, id }: qem.user.Country): DropdownOption {
  return { key: title, value: name, id };
}

function provinceOptions(country?: qem.user.Country): DropdownOption[] {
  return (country?.subdivisions ?? []).map(({ canonicalAreaName: key }) => ({ key, value: key }));
}
