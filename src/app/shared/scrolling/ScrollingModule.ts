import { NgModule } from "@angular/core";
import { CustomVirtualForOf } from "./CustomVirtualForOf";
import { FixedSizesVirtualScroll } from "./FixedSizesVirtualScroll";
import { GridContainer } from "./GridContainer";
import { GridVirtualScroll } from "./GridVirtualScroll";

const members = [CustomVirtualForOf, GridVirtualScroll, GridContainer, FixedSizesVirtualScroll];

/** More ways to fill the virtual-scroll viewport of Angular's development kit. Import it beside the kit's. */
@NgModule({ imports: members, exports: members })
export class ScrollingModule {}
