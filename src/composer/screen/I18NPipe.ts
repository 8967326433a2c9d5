import { Pipe, type PipeTransform } from "@angular/core";
import { i18n } from "@/zirca/i18n";

@Pipe({ name: "i18n" })
export class I18NPipe implements PipeTransform {
  transform(textKey: string, ...args: readonly unknown[]): string {
    return i18n(textKey, ...args);
  }
}
