import { Injectable, inject, Pipe, type PipeTransform } from "@angular/core";
import { VistrelXApp } from "../../../vrx/VistrelXApp";

/** What both dates share is said once: "3 - 17 août 2024". Either may be invalid. */
export function formatDateSpan(start: Date, end: Date, locale: string): string {
  const full = (date: Date) => date.toLocaleDateString(locale, { dateStyle: "long" });
  const valid = [start, end].filter((date) => !Number.isNaN(date.getMonth()));
  if (valid.length < 2) return valid.map(full).join("");
  if (start.getFullYear() !== end.getFullYear()) return `${full(start)} - ${full(end)}`;
  const month = start.getMonth() === end.getMonth() ? undefined : "long";
  if (!month && start.getDate() === end.getDate()) return full(start);
  return `${start.toLocaleDateString(locale, { day: "numeric", month })} - ${full(end)}`;
}

@Injectable()
@Pipe({ name: "curationDateFormatter" })
export class CurationDateFormatterPipe implements PipeTransform {
  private readonly locale = inject(VistrelXApp).locale.replace("_", "-");

  transform({ start, end }: { readonly start: Date; readonly end: Date }): string {
    return formatDateSpan(start, end, this.locale);
  }
}
