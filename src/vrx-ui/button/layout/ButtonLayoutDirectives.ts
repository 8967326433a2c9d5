import { Directive, type OnInit } from "@angular/core";
import { createStyleClass } from "../../branding/styleClass";
import { injectHostElement } from "../../hostElement";

@Directive({ selector: "[uiIconLeft]" })
export class IconLeftDirective {
  constructor() {
    injectHostElement().classList.add(
      createStyleClass({ "": { display: "block", marginRight: 16 } }),
    );
  }
}

@Directive({ selector: "[uiIconRight]" })
export class IconRightDirective {
  constructor() {
    injectHostElement().classList.add(
      createStyleClass({ "": { display: "block", marginLeft: "auto" } }),
    );
  }
}

/** Aligns the content of the first button inside its host. */
@Directive()
abstract class ButtonAlignment implements OnInit {
  private readonly host = injectHostElement();
  protected abstract readonly justifyContent: string;

  ngOnInit(): void {
    // The doubled class outweighs the button's own alignment.
    const style = { "&&": { justifyContent: this.justifyContent } };
    this.host.querySelector("button")?.classList.add(createStyleClass(style));
  }
}

@Directive({ selector: "[uiButtonLeft]" })
export class ButtonLeftDirective extends ButtonAlignment {
  protected readonly justifyContent = "flex-start";
}

@Directive({ selector: "[uiButtonCenter]" })
export class ButtonCenterDirective extends ButtonAlignment {
  protected readonly justifyContent = "center";
}

@Directive({ selector: "[uiButtonRight]" })
export class ButtonRightDirective extends ButtonAlignment {
  protected readonly justifyContent = "flex-end";
}

export const ButtonLayoutDirectives = [
  IconLeftDirective,
  IconRightDirective,
  ButtonRightDirective,
  ButtonLeftDirective,
  ButtonCenterDirective,
] as const;
