import { Component } from "@angular/core";

@Component({
  selector: "curation-onboarding-card",
  template: "<ng-content />",
  styles:
    ":host { flex: 0 0 100%; display: grid; place-content: center; justify-items: center; gap: var(--s6); padding: var(--s8); text-align: center; }",
})
export class OnboardingCard {}
