import { Injectable } from "@angular/core";
import { downgradeInjectable } from "../../utils/bridge/marks";
import type { StateTransition } from "./StateTransition";

/** Knows which screen follows which on the road from a product to the cart. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class CartItemWorkflowService {
  private readonly transitions: StateTransition[] = [];

  addStateTransition(transition: StateTransition): void {
    this.transitions.push(transition);
  }

  async registerThemeWorkflowsFromPortfolio(): Promise<void> {}
}
