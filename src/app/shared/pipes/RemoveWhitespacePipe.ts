/*
 * Removes all whitespace, also between words: "10 x 15" becomes "10x15".
 */
import { Pipe, type PipeTransform } from "@angular/core";

@Pipe({ name: "removeWhitespace" })
export class RemoveWhitespacePipe implements PipeTransform {
  transform(text: string): string {
    return text.replace(/\s/g, "");
  }
}
