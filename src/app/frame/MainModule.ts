import { NgModule } from "@angular/core";
import { FontLoader } from "./FontLoader";

@NgModule({ imports: [FontLoader] })
export class MainModule {}
