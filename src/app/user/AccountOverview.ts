import { Component } from "@angular/core";
import { ComingSoon } from "../shared/ComingSoon";

@Component({ selector: "account-overview", imports: [ComingSoon], template: "<coming-soon />" })
export class AccountOverview {}
