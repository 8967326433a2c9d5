import "./promiseDone";
import { NgModule } from "@angular/core";

@NgModule({})
export class UtilsModule {}
