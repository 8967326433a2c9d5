import { Injectable, inject, Pipe, type PipeTransform } from "@angular/core";
import { DomSanitizer, type SafeValue } from "@angular/platform-browser";

const bypasses = {
  html: "bypassSecurityTrustHtml",
  style: "bypassSecurityTrustStyle",
  script: "bypassSecurityTrustScript",
  url: "bypassSecurityTrustUrl",
  resourceUrl: "bypassSecurityTrustResourceUrl",
} as const;

/** Only for values that the application has built itself, never for text from outside. */
@Injectable()
@Pipe({ name: "bypassSecurity" })
export class BypassSecurityPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(value: string, kind: keyof typeof bypasses): SafeValue {
    if (!Object.hasOwn(bypasses, kind))
      throw new Error(`Invalid bypassSecurity Type specified: ${kind}`);
    return this.sanitizer[bypasses[kind]](value);
  }
}
