/*
 * Makes formatBytes usable in templates, run again only when the number changes.
 */
import { Pipe, type PipeTransform } from "@angular/core";
import { formatBytes } from "../filters/formatBytes";

@Pipe({ name: "formatBytes" })
export class FormatBytesPipe implements PipeTransform {
  transform(size: number): string {
    return formatBytes(size);
  }
}
