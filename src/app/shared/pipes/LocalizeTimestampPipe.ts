/*
 * Takes a number where LocalizeDatePipe takes a Date, and leaves the rest to localizeTimestamp.
 */
import { Pipe, type PipeTransform } from "@angular/core";
import { localizeTimestamp } from "../filters/localizeDate";

@Pipe({ name: "localizeTimestamp" })
export class LocalizeTimestampPipe implements PipeTransform {
  transform(timestamp: number): string {
    return localizeTimestamp(timestamp);
  }
}
