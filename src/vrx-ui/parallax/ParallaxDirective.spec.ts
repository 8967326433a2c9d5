/*
 * Checks the size and the shift of the picture in a container 1000 px high.
 */
import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { find, render } from "../testing/driver";
import { ParallaxDirective } from "./ParallaxDirective";

@Component({
  imports: [ParallaxDirective],
  template: `
    <main #page style="position: relative; height: 1000px; overflow: auto">
      <div uiParallax [scrollContainer]="page" [backgroundImageUrl]="url" [zoom]="zoom"></div>
    </main>
  `,
  styles: "div { width: 400px; height: 400px; margin: 1200px 0; }",
})
class Screen {
  url = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="2000" height="1000"/>';
  zoom = 1;
}

it("covers its element with the picture and shifts that while it scrolls", async () => {
  const { set } = render(Screen);
  const { style } = find("[uiParallax]");
  // The picture's aspect is 2 and the element's is 1; the size is set once the picture has loaded.
  await expect.poll(() => style.backgroundSize).toMatch(/^200%/);
  set({ zoom: 0.4 });
  // 2 × 0.4 = 0.8 falls below 1, which gives 100%.
  expect(style.backgroundSize).toMatch(/^100%/);
  find("main").scrollTop = 600;
  // The element now spans 0.6 to 1 of the container, and 50 × (0.6 + 1) = 80.
  await expect.poll(() => style.backgroundPositionY).toBe("80%");
});
