import { Injectable, Pipe, type PipeTransform } from "@angular/core";

/** An image's URL as a value of `background-image`. */
@Injectable()
@Pipe({ name: "urlStyle" })
export class UrlStylePipe implements PipeTransform {
  transform(url: string): string {
    return `url(${JSON.stringify(url)})`;
  }
}
