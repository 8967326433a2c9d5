import { Injectable } from "@angular/core";
import { downgradeInjectable } from "../utils/bridge/marks";
import { ScopedListenerList } from "../utils/bridge/ScopedListenerList";

export interface LoaderState {
  readonly show: boolean;
  readonly message?: string;
}

interface EditorLoader {
  readonly overlay: HTMLElement;
  readonly text: Text;
  readonly content: HTMLElement;
  readonly style: HTMLStyleElement;
}

/** Covers the screen while the user has to wait: with the main frame's loader, or with that of the newer editors. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class LoaderService {
  /** The main frame shows and hides its loader by these. */
  readonly loaderListener = new ScopedListenerList<LoaderState>(this, "loaderListener");
  private visible = false;
  private editorLoader: EditorLoader | null = null;

  showLoader(message = ""): void {
    this.loaderListener.trigger({ show: true, message });
    this.visible = true;
  }

  hideLoader(): void {
    this.loaderListener.trigger({ show: false });
    this.removeC3Loader();
    this.visible = false;
  }

  isVisible(): boolean {
    return this.visible;
  }

  showC3Loader(text = ""): void {
    if (this.editorLoader) {
      this.updateC3LoaderText(text);
      return;
    }
    const style = document.createElement("style");
    style.textContent = editorLoaderStyle;
    document.head.append(style);
    const loader = this.createC3Loader(text);
    document.body.append(loader.overlay);
    this.editorLoader = { ...loader, style };
    this.visible = true;
  }

  updateC3LoaderText(text: string): void {
    if (this.editorLoader) this.editorLoader.text.data = text;
  }

  /** Shows an image above the circle, in place of the last one. */
  updateC3LoaderImage(image: HTMLImageElement): void {
    // No description: the loader's text says what is going on.
    image.alt = "";
    const content = this.editorLoader?.content;
    content?.querySelector("img")?.remove();
    content?.prepend(image);
  }

  createC3Loader(text: string): Omit<EditorLoader, "style"> {
    const [overlay, content, circle] = ["loader", "loader-content", "loader-circle"].map(
      (className) => Object.assign(document.createElement("div"), { className }),
    );
    const textNode = document.createTextNode(text);
    overlay.id = "loading-screen";
    overlay.role = "status";
    overlay.append(content);
    content.append(circle, textNode);
    return { overlay, text: textNode, content };
  }

  removeC3Loader(): void {
    this.editorLoader?.overlay.remove();
    this.editorLoader?.style.remove();
    this.editorLoader = null;
  }
}

/**
 * Not in the application's style sheet: the web edition shows this loader inside other pages. The rings of a list
 * below it stand still: turning them all takes as much time as the work that the user waits for.
 */
const editorLoaderStyle = `
.uiLoadingRing { animation-play-state: paused !important; }
#loading-screen {
  position: fixed;
  inset: 0;
  z-index: 12000;
  display: flex;
  align-items: center;
  justify-content: center;
  background: rgb(0 0 0 / 20%);
}
#loading-screen .loader-content {
  display: flex;
  flex-direction: column;
  align-items: center;
  padding: 20px 24px;
  border-radius: 16px;
  background: var(--paper, #fff);
  box-shadow: 0 8px 24px rgb(0 0 0 / 16%);
  color: var(--ink, #24302c);
}
#loading-screen img {
  width: 200px;
  height: 150px;
  margin-bottom: 16px;
  border-radius: 8px;
  object-fit: contain;
}
#loading-screen .loader-circle {
  box-sizing: border-box;
  width: 70px;
  height: 70px;
  margin-bottom: 12px;
  border: 3px solid #eee;
  border-right-color: #000;
  border-radius: 50%;
  animation: loading-screen-turn 1.5s linear infinite;
}
@keyframes loading-screen-turn {
  to { transform: rotate(1turn); }
}`;
