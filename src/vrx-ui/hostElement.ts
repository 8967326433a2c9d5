import { ElementRef, inject } from "@angular/core";

/** The element of the component or directive that is being created. */
export function injectHostElement<T extends HTMLElement = HTMLElement>(): T {
  return inject<ElementRef<T>>(ElementRef).nativeElement;
}
