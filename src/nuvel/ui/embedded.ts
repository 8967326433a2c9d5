import { browser } from "../core/browser";
import { type Callback, makeGlobal } from "../core/defer";
import { register } from "../core/registry";
import { message } from "../core/text/messages";
import { UUID } from "../core/uuid";
import { Component } from "./component";
import { registerElementClass } from "./element-classes";
import { uiDocument } from "./page";

/** Parameters without a value are left out. */
export type EmbeddedParameters = Readonly<Record<string, string | number | boolean | null>>;

/**
 * Content of a browser plug-in, with a text for browsers that lack it. No present browser has any of
 * these plug-ins: pages that still embed such content show the text. Published as `nuvel.ui.Object`.
 */
export class EmbeddedObject extends Component {
  static {
    register(this, "nuvel.ui.Object");
    registerElementClass("OBJECT", this);
  }

  /** Pixels. */
  static readonly DEFAULT_WIDTH = 300;
  static readonly DEFAULT_HEIGHT = 150;

  protected override createElement(): HTMLElement {
    return document.createElement("object");
  }
}

/** `missing` is the class of the fallback and ends the key of its message. */
function createObject(
  attributes: Readonly<Record<string, string>>,
  parameters: EmbeddedParameters,
  missing: string,
): HTMLObjectElement {
  const object = document.createElement("object");
  const { DEFAULT_WIDTH: width, DEFAULT_HEIGHT: height } = EmbeddedObject;
  for (const [name, value] of Object.entries({ ...attributes, width, height })) {
    object.setAttribute(name, String(value));
  }
  object.style.cssText = `width: ${width}px; height: ${height}px`;
  for (const [name, value] of Object.entries(parameters)) {
    if (value !== null) {
      const parameter = document.createElement("param");
      parameter.setAttribute("name", name);
      parameter.setAttribute("value", String(value));
      object.append(parameter);
    }
  }
  const fallback = document.createElement("div");
  fallback.className = missing;
  fallback.textContent = message(`nuvel.ui.${missing}`);
  object.append(fallback);
  return object;
}

/** A Java applet in a block of its own, which can lie over another component. */
export class Applet extends EmbeddedObject {
  static {
    register(this, "nuvel.ui.Applet");
    registerElementClass("OBJECT", this, "application/x-java-applet");
  }

  private overlayParent: Component | null = null;

  static create(
    codeBase: string,
    archive: string,
    mainClass: string,
    parameters: EmbeddedParameters = {},
    id?: string,
  ): Applet {
    const block = document.createElement("div");
    if (id) {
      block.id = id;
    }
    const allParameters = {
      java_version: "1.7+",
      codebase: codeBase,
      archive,
      code: `${mainClass}.class`,
      codebase_lookup: "false",
      ...parameters,
    };
    block.append(createObject({ type: "application/x-java-applet" }, allParameters, "noJava"));
    return new Applet(block);
  }

  setOverlayParent(parent: Component | null): this {
    this.overlayParent = parent;
    this.updateOverlay();
    return this;
  }

  /** Takes the place of the parent's content. Hiding would unload the applet, so it moves away. */
  updateOverlay(): void {
    const parent = this.overlayParent;
    if (!parent) {
      return;
    }
    if (!parent.isVisible()) {
      this.setXY(-2 * this.getWidth(), -2 * this.getHeight());
      return;
    }
    const frame = parent.getBorderWidth().add(parent.getMargin()).add(parent.getPadding());
    const position = parent.getPosition(uiDocument);
    this.setSize(parent.getWidth(), parent.getHeight());
    this.setXY(position.getX() + frame.getLeft(), position.getY() + frame.getTop());
  }
}

export class Flash extends EmbeddedObject {
  static {
    register(this, "nuvel.ui.Flash");
    registerElementClass("OBJECT", this, "application/x-shockwave-flash");
  }

  static create(movieUrl: string, parameters: EmbeddedParameters = {}): Flash {
    const attributes = { type: "application/x-shockwave-flash", data: movieUrl };
    return new Flash(createObject(attributes, { movie: movieUrl, ...parameters }, "noFlash"));
  }
}

export class ActiveX extends EmbeddedObject {
  static {
    register(this, "nuvel.ui.ActiveX");
    registerElementClass("OBJECT", this, "classid");
  }

  static create(
    classId: string,
    codeBase: string,
    codeBase64: string,
    parameters: EmbeddedParameters = {},
  ): ActiveX {
    const codebase = browser.isMSIE64() ? codeBase64 : codeBase;
    const attributes = { codebase, classid: `clsid:${classId}` };
    return new ActiveX(createObject(attributes, parameters, "noActiveX"));
  }

  /** Controls tell of their events through scripts that are written for them. */
  attachEvent(event: string, handler: Callback): void {
    if (!this.getId()) {
      this.setId(`nuvel-ui-ActiveX-${UUID.randomUUID()}`);
    }
    const parameters = Array.from({ length: handler.length }, (_, i) => `p${i}`).join(",");
    const script = document.createElement("script");
    script.setAttribute("for", this.getId());
    script.setAttribute("event", `${event}(${parameters})`);
    script.append(`${makeGlobal(handler)}(${parameters});`);
    document.head.append(script);
  }
}
