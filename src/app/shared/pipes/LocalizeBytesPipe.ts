/*
 * Makes localizeBytes usable in templates, a neighbour of formatBytes in the same module.
 */
import { Pipe, type PipeTransform } from "@angular/core";
import { localizeBytes } from "../filters/formatBytes";

@Pipe({ name: "localizeBytes" })
export class LocalizeBytesPipe implements PipeTransform {
  transform(size: number): string {
    return localizeBytes(size);
  }
}
