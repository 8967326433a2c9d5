import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { expect, it } from "vitest";

@Component({ selector: "price-tag", template: `<button (click)="load()">{{ price }}</button>` })
class PriceTag {
  price = "…";

  async load(): Promise<void> {
    await new Promise((resolve) => setTimeout(resolve, 10));
    this.price = "12 €";
  }
}

it("shows what a screen changes after it has waited", async () => {
  const fixture = TestBed.createComponent(PriceTag);
  fixture.autoDetectChanges();
  const button = fixture.nativeElement.querySelector("button");
  button.click();
  await expect.poll(() => button.textContent).toBe("12 €");
});
