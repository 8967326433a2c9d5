import { Injectable } from "@angular/core";
import { downgradeInjectable } from "../utils/bridge/marks";

@downgradeInjectable()
@Injectable()
export class UploadService {}
