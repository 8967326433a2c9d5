import { Component } from "@angular/core";
import { ComingSoon } from "../shared/ComingSoon";

@Component({ selector: "user-login", imports: [ComingSoon], template: "<coming-soon />" })
export class Login {}
