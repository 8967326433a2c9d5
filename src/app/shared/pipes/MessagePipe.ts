/*
 * Looks up a text through the global nuvel.message, passing further arguments in order.
 */
import { Pipe, type PipeTransform } from "@angular/core";

@Pipe({ name: "message" })
export class MessagePipe implements PipeTransform {
  transform(key: string, ...args: readonly (string | number)[]): string {
    return nuvel.message(key, ...args);
  }
}
