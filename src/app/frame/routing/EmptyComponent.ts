import { Component } from "@angular/core";

/** Gives a route a target whose guard never lets it open. */
@Component({ selector: "empty", template: "" })
export class EmptyComponent {}
