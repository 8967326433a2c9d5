import type { ILoadingScreen } from "@babylonjs/core/Loading/loadingScreen";

const ID = "preview3DLoadingScreen";

/** Covers the page while the 3D engine loads the files of a scene. */
export class Scene3DLoadingOverlay implements ILoadingScreen {
  loadingUIBackgroundColor = "rgba(0, 0, 0, 0.2)";
  loadingUIText = "";

  private parts: HTMLElement[] = [];

  displayLoadingUI(): void {
    if (this.parts.length > 0) return;
    const content = createBox({ className: "loader-content", textContent: this.loadingUIText });
    content.append(createBox({ className: "loader-circle" }));
    const box = createBox({ id: ID });
    box.append(content);

    const style = document.createElement("style");
    style.textContent = `
      #${ID} {
        position: absolute; top: 0; left: 0; z-index: 12000; width: 100%; height: 100%;
        display: grid; place-items: center; background: ${this.loadingUIBackgroundColor};
      }
      #${ID} .loader-content { display: flex; flex-direction: column; align-items: center; color: #eee; }
      #${ID} .loader-circle {
        width: 70px; height: 70px; margin-top: 12px;
        border: 3px solid #eee; border-right-color: #000; border-radius: 50%;
        animation: ${ID}-turn 1.5s ease-in-out infinite;
      }
      @keyframes ${ID}-turn { to { transform: rotate(360deg); } }
      /* The editor's own spinner would turn across this one. */
      .composer-loading { display: none; }`;
    document.head.append(style);
    document.body.append(box);
    this.parts = [style, box];
  }

  hideLoadingUI(): void {
    for (const part of this.parts.splice(0)) part.remove();
  }
}

function createBox(
  properties: Partial<Pick<HTMLElement, "id" | "className" | "textContent">>,
): HTMLElement {
  return Object.assign(document.createElement("div"), properties);
}
