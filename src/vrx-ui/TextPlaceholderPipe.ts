import { Pipe, type PipeTransform } from "@angular/core";

/** Puts its arguments in the places of "{0}", "{1}" and so on. */
@Pipe({ name: "uiTextPlaceholder" })
export class TextPlaceholderPipe implements PipeTransform {
  transform(text: string | null | undefined, ...values: unknown[]): string {
    return values.reduce<string>(
      // A function, since "$&" means something in a replacement text.
      (filled, value, index) => filled.replaceAll(`{${index}}`, () => String(value)),
      text ?? "",
    );
  }
}
