import {
  Component,
  ElementRef,
  Input,
  inject,
  type OnChanges,
  type SimpleChanges,
  ViewEncapsulation,
} from "@angular/core";
import { parseIcon } from "@/vrx-ui/icon/parseIcon";
import { SvgIconService } from "@/vrx-ui/icon/SvgIconService";
import { UrlResolver } from "../../services/branding/UrlResolver";
import { downgrade } from "../../utils/bridge/marks";

/** One of the application's icons, placed into the page so that it takes a normal and a highlight colour. */
@downgrade()
@Component({
  selector: "svg-icon",
  template: "",
  encapsulation: ViewEncapsulation.None,
  styles: `
    :where(svg-icon) { display: block; }
    :where(svg-icon.fullSize) { width: 100%; height: 100%; }
  `,
  host: { "aria-hidden": "true", "[class.fullSize]": "fullSize" },
})
export class SvgIcon implements OnChanges {
  /** An asset, with or without the ending ".svg". */
  @Input() path = "";
  @Input() normalColor = "";
  @Input() highlightColor = "";
  @Input() highlight: boolean | null = null;
  @Input() fullSize = true;

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly urls = inject(UrlResolver);
  private readonly icons = inject(SvgIconService);

  ngOnChanges(changes: SimpleChanges): void {
    if (changes["path"] && this.path) this.load(this.path);
    if (changes["highlight"] && this.highlight !== null) this.applyColor();
  }

  private async load(path: string): Promise<void> {
    try {
      const markup = await this.icons.getIcon(this.urls.resolve(path).replace(/(\.svg)?$/, ".svg"));
      const svgElement = path === this.path && parseIcon(markup);
      if (!svgElement) return;
      svgElement.setAttribute("width", "100%");
      svgElement.setAttribute("height", "100%");
      svgElement.setAttribute("display", "block");
      this.element.replaceChildren(svgElement);
      this.applyColor();
    } catch {
      console.error(`Unable to load SVG icon ${path}`);
    }
  }

  /** Inherited, not forced on the drawing: an outline icon must stay unfilled. */
  private applyColor(): void {
    const color = (this.highlight ? this.highlightColor : this.normalColor) ?? "";
    Object.assign(this.element.style, { color, fill: color, stroke: color });
  }
}
