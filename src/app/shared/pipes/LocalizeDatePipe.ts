/*
 * Applies localizeDate; a Date changed in place keeps its old text.
 */
import { Pipe, type PipeTransform } from "@angular/core";
import { localizeDate } from "../filters/localizeDate";

@Pipe({ name: "localizeDate" })
export class LocalizeDatePipe implements PipeTransform {
  transform(date: Date): string {
    return localizeDate(date);
  }
}
