import { Component } from "@angular/core";
import { ComingSoon } from "../shared/ComingSoon";

@Component({ selector: "user-registration", imports: [ComingSoon], template: "<coming-soon />" })
export class Registration {}
