import { browser } from "@/nuvel/core/browser";
import { config } from "@/nuvel/core/config";
import { register } from "@/nuvel/core/registry";
import { get } from "../core/ajax";
import { type Client, type ClientCallback, type ClientProblem, registerClient } from "./client";

/** Runs in the page itself. */
export class HTMLClient implements Client {
  static {
    register(this, "qem.client.HTMLClient");
  }

  private checked = false;
  private available = false;
  private problem: ClientProblem | null = null;

  getType(): string {
    return "HTML";
  }

  isComfort(): boolean {
    return false;
  }

  check(callback: ClientCallback, needCanvas2D = false): void {
    if (this.checked) {
      callback(this.available, this);
      return;
    }
    if (needCanvas2D && !browser.supportsCanvas2D()) {
      this.finish(false, callback, "canvas-not-available");
      return;
    }
    const url = config.getString("qem.clientCheck.htmlAvailableUrl", "");
    if (!url) {
      this.finish(true, callback);
      return;
    }
    get<unknown>(url).then(
      (answer) => this.finish(Boolean(answer), callback),
      (error) => {
        console.warn(`Unable to ask ${url} for the HTML client, which counts as available:`, error);
        this.finish(true, callback);
      },
    );
  }

  private finish(
    available: boolean,
    callback: ClientCallback,
    problem: ClientProblem | null = null,
  ): void {
    this.checked = true;
    this.available = available;
    this.problem = problem;
    callback(available, this);
  }

  reset(): void {
    this.checked = false;
    this.available = false;
    this.problem = null;
  }

  isChecked(): boolean {
    return this.checked;
  }

  isAvailable(): boolean {
    return this.available;
  }

  getProblem(): ClientProblem | null {
    return this.problem;
  }
}

registerClient(new HTMLClient());
