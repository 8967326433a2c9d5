/*
 * Hands prices to formatPrice unchanged, so null, undefined and strings are handled there.
 */
import { Pipe, type PipeTransform } from "@angular/core";
import { formatPrice } from "../filters/formatPrice";

@Pipe({ name: "formatPrice" })
export class FormatPricePipe implements PipeTransform {
  transform(price: number | string | null | undefined): string {
    return formatPrice(price);
  }
}
