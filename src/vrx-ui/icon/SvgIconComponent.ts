import {
  ChangeDetectionStrategy,
  Component,
  Input,
  inject,
  ViewEncapsulation,
} from "@angular/core";
import { injectHostElement } from "../hostElement";
import { parseIcon } from "./parseIcon";
import { SvgIconService } from "./SvgIconService";

/** An SVG file as markup in the page, so that it takes the stroke of its host, by default the text's colour. */
@Component({
  selector: "ui-svg-icon",
  template: "",
  changeDetection: ChangeDetectionStrategy.OnPush,
  encapsulation: ViewEncapsulation.None,
  host: {
    "aria-hidden": "true",
    "[style.width.px]": "size",
    "[style.max-width.px]": "size",
    "[style.height.px]": "size",
    "[style.max-height.px]": "size",
    "[style.fill]": "color",
    "[style.stroke]": "color",
  },
  styles: `
    :where(ui-svg-icon) { display: block; flex-shrink: 0; }
    :where(ui-svg-icon:has(> [stroke="currentColor"])) { stroke: currentColor; }
    :where(ui-svg-icon > [stroke="currentColor"]) { stroke: inherit; }
  `,
})
export class SvgIconComponent {
  private readonly host = injectHostElement();
  private readonly icons = inject(SvgIconService);
  private url: string | null = null;

  @Input() size: number | string | null = null;
  @Input() color: string | null | undefined = null;

  svgElement: SVGSVGElement | null = null;

  /** A URL that the caller has resolved; the ending ".svg" may be left out. */
  @Input()
  set imageUrl(imageUrl: string | null | undefined) {
    if (!imageUrl) return;
    const url = imageUrl.endsWith(".svg") ? imageUrl : `${imageUrl}.svg`;
    this.url = url;
    this.icons.getIcon(url).then(
      (markup) => url === this.url && this.insert(markup),
      // The service has logged it, and the screen works without the icon.
      () => {},
    );
  }

  private insert(markup: string): void {
    const svg = parseIcon(markup);
    if (!svg) return;
    svg.setAttribute("width", "100%");
    svg.setAttribute("height", "100%");
    svg.setAttribute("display", "block");
    this.host.replaceChildren(svg);
    this.svgElement = svg;
  }
}
