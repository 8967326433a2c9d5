import { NgModule } from "@angular/core";
import { CartItemPriceInfo } from "./CartItemPriceInfo";
import { LegalInfo } from "./LegalInfo";

@NgModule({ imports: [LegalInfo, CartItemPriceInfo], exports: [LegalInfo, CartItemPriceInfo] })
export class LegalModule {}
